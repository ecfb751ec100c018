import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { API_PATHS } from '@/core'
import { ownerNotes } from '@/platform/ownerNotes'
import { request } from '../api/request'
import { clientOutdated } from '../request/clientOutdated'
import { answer, installFakeService } from '../testing/fakeService'
import {
  clearOwnerData,
  clearSignedOutIntent,
  dbFileClean,
  noteUser,
  readDbOwner,
  setNoRemember,
  setSignedOutIntent,
  writeDbOwner,
} from '../web/browserState'
import { accountDeletedNotice, dismissAccountDeletedNotice } from './accountDeletedNotice'
import {
  type CookieRefresh,
  decideWebBoot,
  restoreWebSession,
  type WebDbHolder,
} from './browserBoot'
import { subscribeForeignRefresh } from './refresh'
import { clearSession, currentSession } from './session'
import { dismissSignedOutNotice, signedOutNotice } from './signedOutNotice'

const ANNA = '0b0e7c1e-6f0a-4c54-9d0a-2f8f0c6a7d11'
const BORIS = '3d5a8b0c-9f6e-4a27-8c31-6e4b1f2a9d52'
const signedInAnswer = () =>
  answer(200, {
    accessToken: 'a1',
    user: { id: ANNA, email: 'a@kavro.test', createdAt: '2024-05-01T12:00:00Z' },
  })

const session = { userId: 'anna', email: 'a@kavro.test', accessToken: 'a1' }
const ok: CookieRefresh = { kind: 'ok', session }
const signedOut = { kind: 'signed-out', notice: false }

describe('decideWebBoot', () => {
  it.each([
    // owner, not remembered, clean, the cookie's answer, the decision
    [null, false, true, ok, { kind: 'restored', session, wipe: true }],
    ['anna', false, false, ok, { kind: 'restored', session, wipe: false }],
    ['boris', false, false, ok, { kind: 'restored', session, wipe: true }],
    ['anna', false, false, { kind: 'offline' }, { kind: 'offline' }],
    ['anna', false, false, { kind: 'deleted' }, { ...signedOut, wipe: true, deleted: true }],
    [null, false, true, { kind: 'deleted' }, { ...signedOut, wipe: false, deleted: true }],
    [null, false, false, { kind: 'expired' }, { ...signedOut, wipe: true }],
    [null, true, true, { kind: 'expired' }, { ...signedOut, wipe: false }],
    ['anna', true, false, { kind: 'expired' }, { ...signedOut, wipe: true }],
    ['anna', false, false, { kind: 'expired' }, { ...signedOut, wipe: false, notice: true }],
  ] as const)('owner %s, not remembered %s, clean %s, cookie %j', async (...row) => {
    const [owner, notRemembered, clean, refresh, decision] = row
    const decided = await decideWebBoot(false, owner, notRemembered, clean, async () => refresh)
    expect(decided).toEqual(decision)
  })

  it('does not ask the cookie after the user signed out', async () => {
    const refresh = vi.fn()
    const decided = await decideWebBoot(true, 'anna', false, false, refresh)
    expect(decided).toEqual({ ...signedOut, wipe: false })
    expect(refresh).not.toHaveBeenCalled()
  })
})

describe('restoreWebSession', () => {
  const deleteFile = vi.fn(async () => {})
  const holder: WebDbHolder = { exclusive: (work) => work(), deleteFile }

  beforeEach(async () => {
    installFakeService(() => answer(204), { transport: 'web' })
    await clearSession()
    clearOwnerData()
    clearSignedOutIntent()
    setNoRemember(false)
    dismissSignedOutNotice()
    await dismissAccountDeletedNotice()
    deleteFile.mockClear()
  })

  it("deletes another user's database and leaves the new one to the signed-in user", async () => {
    writeDbOwner('boris')
    await ownerNotes.set('kavro.note', 'about Boris')
    installFakeService(signedInAnswer, { transport: 'web' })
    await restoreWebSession(holder)
    expect(deleteFile).toHaveBeenCalledOnce()
    expect([readDbOwner(), await ownerNotes.get('kavro.note')]).toEqual([ANNA, null])
    expect(currentSession.get()).toEqual({ userId: ANNA, email: 'a@kavro.test', accessToken: 'a1' })
    await restoreWebSession(holder)
    expect(deleteFile).toHaveBeenCalledOnce()
  })

  it('leaves alone what another tab settled while this one waited', async () => {
    writeDbOwner('boris')
    installFakeService(signedInAnswer, { transport: 'web' })
    await restoreWebSession({
      deleteFile,
      exclusive: (work) => {
        writeDbOwner(ANNA)
        return work()
      },
    })
    expect(deleteFile).not.toHaveBeenCalled()
  })

  it('changes nothing when the service cannot be asked', async () => {
    writeDbOwner('boris')
    installFakeService(() => answer(503), { transport: 'web' })
    await expect(restoreWebSession(holder)).rejects.toThrow('web boot')
    expect(deleteFile).not.toHaveBeenCalled()
    expect(readDbOwner()).toBe('boris')
  })

  it('says so when the service no longer speaks with this build', async () => {
    installFakeService(() => answer(426, { code: 'client_outdated' }), { transport: 'web' })
    await expect(restoreWebSession(holder)).rejects.toThrow('web boot')
    expect(clientOutdated.get()).toBe(true)
  })

  it('keeps the data of an expired session and says that it ended', async () => {
    writeDbOwner(ANNA)
    installFakeService(() => answer(401), { transport: 'web' })
    await restoreWebSession(holder)
    expect(deleteFile).not.toHaveBeenCalled()
    expect(signedOutNotice.get()).toBe(true)
  })

  it('deletes the data of a deleted account and says so', async () => {
    writeDbOwner(ANNA)
    installFakeService(() => answer(401, { code: 'account_deleted' }), { transport: 'web' })
    await restoreWebSession(holder)
    expect(deleteFile).toHaveBeenCalledOnce()
    expect([readDbOwner(), dbFileClean()]).toEqual([null, true])
    expect(accountDeletedNotice.get()).toBe(true)
  })

  it('sends nothing after a sign-out, and keeps the data', async () => {
    writeDbOwner(ANNA)
    setSignedOutIntent()
    const { calls } = installFakeService(signedInAnswer, { transport: 'web' })
    await restoreWebSession(holder)
    expect(calls).toEqual([])
    expect(deleteFile).not.toHaveBeenCalled()
    expect(currentSession.get()).toBeNull()
  })

  describe('without an answer', () => {
    beforeEach(() => {
      writeDbOwner(ANNA)
      noteUser({ userId: ANNA, email: 'a@kavro.test' })
    })
    afterEach(() => {
      vi.useRealTimers()
    })

    it.each<[string, () => void]>([
      ['the data is somebody else’s', () => writeDbOwner('boris')],
      ['the data was erased', clearOwnerData],
      [
        'the last sign-in is not to be remembered',
        () => {
          setNoRemember(true)
          noteUser({ userId: ANNA, email: 'a@kavro.test' })
        },
      ],
      [
        'the session ended at an earlier start',
        async () => {
          installFakeService(() => answer(401), { transport: 'web' })
          await restoreWebSession(holder)
        },
      ],
    ])('stops when %s', async (_, happen) => {
      await happen()
      installFakeService(() => answer(503), { transport: 'web' })
      await expect(restoreWebSession(holder)).rejects.toThrow('web boot')
      expect(currentSession.get()).toBeNull()
    })

    it('repeats the rotation whose answer it may have lost', async () => {
      const { to } = installFakeService(() => answer(503), { transport: 'web' })
      await restoreWebSession(holder)
      expect(currentSession.get()?.email).toBe('a@kavro.test')
      await expect(request('/accounts', { method: 'GET', auth: true })).rejects.toThrow('server')
      const [first, second] = to(API_PATHS.webRefresh).map(({ headers }) =>
        headers.get('x-kavro-rotation-attempt'),
      )
      expect(second).toBe(first)
    })

    /** Starts while the service is slow, whose answer comes when the app makes its first call. */
    async function startLate(late: () => Response) {
      vi.useFakeTimers()
      let send = () => {}
      const sent = new Promise<Response>((resolve) => {
        send = () => resolve(late())
      })
      const { to } = installFakeService(
        ({ path, headers }) => {
          if (path === API_PATHS.webRefresh) return sent
          return headers.get('authorization') === 'Bearer a1' ? answer(200, 'found') : answer(401)
        },
        { transport: 'web' },
      )
      const start = restoreWebSession(holder)
      await vi.advanceTimersByTimeAsync(3000)
      await start
      expect(currentSession.get()?.email).toBe('a@kavro.test')
      const call = request('/accounts', { method: 'GET', auth: true }).catch(String)
      send()
      return { outcome: await call, refreshes: to(API_PATHS.webRefresh).length }
    }

    it('gives the first call the token of an answer that came late', async () => {
      expect(await startLate(signedInAnswer)).toEqual({ outcome: 'found', refreshes: 1 })
    })

    it('ends with the late answer a session that the service has ended', async () => {
      const { outcome } = await startLate(() => answer(401))
      expect(outcome).toContain('session_expired')
      expect([currentSession.get(), signedOutNotice.get()]).toEqual([null, true])
      expect(deleteFile).not.toHaveBeenCalled()
    })

    it('leaves the page when the cookie turns out to be somebody else’s', async () => {
      vi.spyOn(console, 'warn').mockImplementation(() => {})
      const foreign = vi.fn()
      const stop = subscribeForeignRefresh(foreign)
      const user = { id: BORIS, email: 'b@kavro.test', createdAt: '2024-05-01T12:00:00Z' }
      await startLate(() => answer(200, { accessToken: 'b1', user }))
      expect(foreign).toHaveBeenCalledOnce()
      stop()
    })
  })
})
