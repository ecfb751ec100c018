import { beforeEach, describe, expect, it, vi } from 'vitest'
import { API_PATHS, ROTATION_ATTEMPT_HEADER } from '@/core'
import { createMemoryRotationAttemptStore } from '../request/rotationAttempt'
import { createMemoryTokenStore } from '../request/tokenStore'
import { accountDeletedNotice, dismissAccountDeletedNotice } from '../session/accountDeletedNotice'
import { subscribeForeignRefresh } from '../session/refresh'
import { clearSession, currentSession, setSession } from '../session/session'
import { dismissSignedOutNotice, signedOutNotice } from '../session/signedOutNotice'
import { answer, type Call, installFakeService } from '../testing/fakeService'
import { request } from './request'

const ANNA = { userId: 'anna', email: 'a@kavro.test', accessToken: 'a1', refreshToken: 'r1' }
const BORIS = { userId: 'boris', email: 'b@kavro.test', accessToken: 'b1', refreshToken: 's1' }
const STRANGER = '0b0e7c1e-6f0a-4c54-9d0a-2f8f0c6a7d11'

const bearer = ({ headers }: Call) => headers.get('authorization')
const attemptId = ({ headers }: Call) => headers.get(ROTATION_ATTEMPT_HEADER)
const load = () => request('/crud', { method: 'GET', auth: true })

/** A service that takes only `token` and rotates to it. */
const rotatingTo = (token: string) => (call: Call) => {
  if (call.path === API_PATHS.refresh) {
    return answer(200, { accessToken: token, refreshToken: `${token}-refresh` })
  }
  return bearer(call) === `Bearer ${token}` ? answer(200, { fine: true }) : answer(401)
}

beforeEach(async () => {
  installFakeService(() => answer(500))
  await setSession(ANNA)
  dismissSignedOutNotice()
  await dismissAccountDeletedNotice()
})

describe('an expired access token', () => {
  it('is refreshed once for all calls that met it, and each repeats once', async () => {
    const service = installFakeService(rotatingTo('a2'))
    expect(await Promise.all([load(), load(), load()])).toEqual(Array(3).fill({ fine: true }))
    expect(service.to(API_PATHS.refresh)).toHaveLength(1)
    expect(service.to('/crud').map(bearer)).toEqual([
      ...Array(3).fill('Bearer a1'),
      ...Array(3).fill('Bearer a2'),
    ])
    expect(currentSession.get()).toEqual({ ...ANNA, accessToken: 'a2', refreshToken: 'a2-refresh' })
  })

  it('costs no second refresh when another call has rotated meanwhile', async () => {
    let answerSlowCall = (_: Response) => {}
    const service = installFakeService((call) =>
      call.path === '/slow' && bearer(call) === 'Bearer a1'
        ? new Promise((resolve) => {
            answerSlowCall = resolve
          })
        : rotatingTo('a2')(call),
    )
    const slow = request('/slow', { method: 'GET', auth: true })
    await load()
    answerSlowCall(answer(401))
    expect(await slow).toEqual({ fine: true })
    expect(service.to(API_PATHS.refresh)).toHaveLength(1)
  })

  it('ends the session when even the fresh token is refused', async () => {
    installFakeService((call) =>
      call.path === API_PATHS.refresh ? rotatingTo('a2')(call) : answer(401, { message: 'no' }),
    )
    await expect(load()).rejects.toMatchObject({ code: 'session_expired', messages: ['no'] })
    expect(currentSession.get()).toBeNull()
    expect(signedOutNotice.get()).toBe(true)
  })

  it('leaves the session alone when the repeat is refused for another reason', async () => {
    installFakeService((call) =>
      bearer(call) === 'Bearer a2' ? answer(403) : rotatingTo('a2')(call),
    )
    await expect(load()).rejects.toMatchObject({ code: 'unexpected', status: 403 })
    expect(currentSession.get()?.accessToken).toBe('a2')
  })
})

describe('a session that changes during a call', () => {
  it('is not touched by the old call', async () => {
    const service = installFakeService(async () => {
      await setSession(BORIS)
      return answer(401, { code: 'account_deleted' })
    })
    await expect(load()).rejects.toMatchObject({ code: 'session_changed', status: 0 })
    expect(currentSession.get()).toEqual(BORIS)
    expect(service.calls).toHaveLength(1)
  })

  it('is not touched by the old refresh either', async () => {
    installFakeService(async (call) => {
      if (call.path === API_PATHS.refresh) await setSession(BORIS)
      return rotatingTo('a2')(call)
    })
    await expect(load()).rejects.toMatchObject({ code: 'session_changed' })
    expect(currentSession.get()).toEqual(BORIS)
  })
})

it('ends a deleted account without trying a refresh', async () => {
  const service = installFakeService(() => answer(401, { code: 'account_deleted' }))
  await expect(load()).rejects.toMatchObject({ code: 'account_deleted', status: 401 })
  expect(service.calls).toHaveLength(1)
  expect(currentSession.get()).toBeNull()
  expect(accountDeletedNotice.get()).toBe(true)
  expect(signedOutNotice.get()).toBe(false)
})

it('never refreshes for an anonymous call', async () => {
  const service = installFakeService(() => answer(401, { code: 'account_deleted' }))
  const call = request(API_PATHS.login, { method: 'POST', body: {}, auth: false })
  await expect(call).rejects.toMatchObject({ code: 'account_deleted' })
  expect(service.calls.map(bearer)).toEqual([null])
  expect(currentSession.get()).toEqual(ANNA)
})

it('tells all that a refusal says', async () => {
  installFakeService(() =>
    answer(422, { code: 'email_code_invalid', message: ['Wrong', 7, 'code'], attemptsLeft: 2 }),
  )
  await expect(load()).rejects.toMatchObject({
    message: 'email_code_invalid (422): Wrong; code',
    attemptsLeft: 2,
    retryAfterSec: null,
    bodyCode: 'email_code_invalid',
  })
})

describe('the id of a rotation', () => {
  it('stays the same until an answer arrives, and is new for the next token', async () => {
    const rotationAttempt = createMemoryRotationAttemptStore()
    const lost = installFakeService(
      (call) => (call.path === API_PATHS.refresh ? Promise.reject(new Error()) : answer(401)),
      { rotationAttempt },
    )
    await expect(load()).rejects.toMatchObject({ code: 'network' })
    expect(currentSession.get()).toEqual(ANNA)

    const found = installFakeService(rotatingTo('a2'), { rotationAttempt })
    await load()
    found.respond = rotatingTo('a3')
    await load()
    const ids = [lost, found].flatMap((service) => service.to(API_PATHS.refresh).map(attemptId))
    expect(ids[0]).toBe(ids[1])
    expect(ids[2]).not.toBe(ids[1])
  })

  it('is kept while the device still stores the old token', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const rotationAttempt = createMemoryRotationAttemptStore()
    const store = { ...createMemoryTokenStore(), write: () => Promise.reject(new Error()) }
    const service = installFakeService(rotatingTo('a2'), { rotationAttempt, store })
    expect(await load()).toEqual({ fine: true })
    const [refresh] = service.to(API_PATHS.refresh)
    expect(await rotationAttempt.read()).toBe(`${refresh && attemptId(refresh)}.r1`)
    await clearSession()
    expect(await rotationAttempt.read()).toBeNull()
  })
})

it("drops a cookie's answer for another user, and leaves the tab to whoever listens", async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const user = { id: STRANGER, email: 'b@kavro.test', createdAt: '2024-05-01T12:00:00Z' }
  installFakeService(
    ({ path }) =>
      path === API_PATHS.webRefresh ? answer(200, { accessToken: 'b1', user }) : answer(401),
    { transport: 'web' },
  )
  const foreign = vi.fn()
  const stop = subscribeForeignRefresh(foreign)
  await expect(load()).rejects.toMatchObject({ messages: ['foreign user'] })
  expect(foreign).toHaveBeenCalledOnce()
  expect(currentSession.get()).toEqual(ANNA)
  stop()
})
