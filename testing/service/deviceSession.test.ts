import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { GoogleId } from '@/platform/googleId'
import { stubStorage } from '../data/storage'
import { type Service, startService } from './server'
import { call } from './testClient'

// A phone's session over real HTTP: what it survives, and how it ends.

vi.mock('@/platform/device', () => import('../sync/phone'))
vi.mock('@/platform/googleId', () => ({
  findGoogleId: (): GoogleId => ({
    async getIdToken(_clientId, nonce) {
      return { kind: 'token', idToken: service.control.googleIdToken({ email: atGoogle, nonce }) }
    },
    async signOut() {},
  }),
}))

const password = 'longenough'
const REFRESH = '/auth/refresh'

let service: Service
/** Who signs in when Google asks. */
let atGoogle = ''
/** What the device keeps when the app ends. */
const stored = stubStorage()

beforeAll(async () => {
  service = await startService({ rateDays: 0 })
  vi.stubEnv('EXPO_PUBLIC_KAVRO_API_URL', service.url)
  vi.stubEnv('EXPO_PUBLIC_KAVRO_GOOGLE_WEB_CLIENT_ID', 'client')
})
afterAll(() => service.close())
beforeEach(() => stored.clear())

/** Starts the app anew, whatever the last run was just doing. */
async function startApp() {
  vi.resetModules()
  const client = await import('./wholeClient')
  await client.initAuth()
  return client
}

async function signedIn(email: string) {
  const client = await startApp()
  service.control.createAccount({ email, password })
  await client.login({ email, password })
  return client
}

test('a new account stays signed in when the app ends', async () => {
  const client = await startApp()
  const email = 'new@kavro.test'
  const order = { email, password, mainCurrency: 'EUR', locale: 'en' } as const
  expect(await client.register(order)).toEqual({ kind: 'code-sent' })
  await client.confirmRegistration(email, service.control.mails({ email })[0]?.code ?? '')

  const restarted = await startApp()
  expect(restarted.currentSession.get()?.email).toBe(email)
  expect(await restarted.listSessions()).toMatchObject([{ platform: 'ios', current: true }])
})

test('a rotation whose answer is lost costs one call, not the session', async () => {
  const client = await signedIn('lost@kavro.test')
  const refused = () => expect(client.listSessions()).rejects.toMatchObject({ code: 'network' })
  service.control.expireAccessTokens()
  service.control.fault({ path: REFRESH, answer: 'lost' })
  await refused()
  expect(await client.listSessions()).toHaveLength(1)

  service.control.expireAccessTokens()
  service.control.fault({ path: REFRESH, answer: 'silent' })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const unanswered = refused()
  await vi.waitFor(() => expect(service.control.faultsLeft()).toBe(0))
  vi.advanceTimersByTime(15_000)
  vi.useRealTimers()
  await unanswered
  expect(await client.listSessions()).toHaveLength(1)
})

test('a token that has expired by the time its lost answer is given again is renewed', async () => {
  const client = await signedIn('late@kavro.test')
  service.control.expireAccessTokens()
  service.control.fault({ path: REFRESH, answer: 'lost' })
  await expect(client.listSessions()).rejects.toMatchObject({ code: 'network' })
  service.control.expireAccessTokens()
  expect(await client.listSessions()).toHaveLength(1)
})

test('an app that ends in the middle of a rotation finishes it when it starts again', async () => {
  const client = await signedIn('restart@kavro.test')
  service.control.expireAccessTokens()
  service.control.fault({ path: REFRESH, answer: 'silent' })
  client.listSessions().catch(() => {})
  await vi.waitFor(() => expect(service.control.faultsLeft()).toBe(0))

  const restarted = await startApp()
  expect(await restarted.listSessions()).toHaveLength(1)
})

test('a session that the service no longer knows ends for good, and the user is told why', async () => {
  const email = 'ended@kavro.test'
  const client = await signedIn(email)
  service.control.fault({ path: '/auth/sessions', status: 401, times: 2 })
  await expect(client.listSessions()).rejects.toMatchObject({ code: 'session_expired' })
  const signedOut = await startApp()
  await signedOut.loadSignedOutNotice()
  expect(signedOut.signedOutNotice.get()).toBe(true)

  await signedOut.login({ email, password })
  service.control.deleteAccount({ email })
  await expect(signedOut.listSessions()).rejects.toMatchObject({ code: 'account_deleted' })
  const erased = await startApp()
  expect(erased.currentSession.get()).toBeNull()
  expect(await erased.loadAccountDeletedNotice()).toBe(true)
})

test('a sign-out that the service missed reaches it at the next start', async () => {
  const client = await signedIn('leaving@kavro.test')
  const token = client.currentSession.get()?.accessToken
  const answerToOldToken = async () => (await call(service, '/auth/sessions', { token })).status
  service.control.fault({ path: '/auth/logout', status: 503 })
  await client.logout()
  expect(client.currentSession.get()).toBeNull()
  expect(await answerToOldToken()).toBe(200)

  await startApp()
  await vi.waitFor(async () => expect(await answerToOldToken()).toBe(401))
})

/** Signs the account in on this many other devices. */
async function signInElsewhere(email: string, devices: number): Promise<void> {
  for (let device = 0; device < devices; device++) {
    await call(service, '/auth/login', { body: { email, password } })
  }
}

async function askGoogle(
  client: Awaited<ReturnType<typeof startApp>>,
  purpose: 'signin' | 'reauth',
) {
  const answer = await client.getGoogleIdToken(purpose)
  if (answer.kind !== 'token') throw new Error(answer.kind)
  return { idToken: answer.idToken, nonce: answer.nonce }
}

test('a sign-out holds when the app is closed before the service has answered', async () => {
  const client = await signedIn('hasty@kavro.test')
  service.control.fault({ path: '/auth/logout', answer: 'silent' })
  void client.logout()
  await vi.waitFor(() => expect(service.control.faultsLeft()).toBe(0))
  expect((await startApp()).currentSession.get()).toBeNull()
})

test('a phone ends the sessions of other devices and keeps its own', async () => {
  const email = 'many@kavro.test'
  const client = await signedIn(email)
  const { end } = await import('@/features/sessions/ending')
  await signInElsewhere(email, 3)
  const others = async () => (await client.listSessions()).filter(({ current }) => !current)

  const [stolen] = await others()
  const row = { id: stolen?.id ?? '', current: false, device: '', started: null, active: '' }
  expect(await end({ kind: 'one', row }, 'wrong')).toEqual({ status: 'password' })
  expect(await others()).toHaveLength(3)
  service.control.expireAccessTokens()
  expect(await end({ kind: 'one', row }, password)).toEqual({ status: 'done' })
  expect((await others()).map(({ id }) => id)).not.toContain(row.id)

  service.control.fault({ path: '/auth/sessions/revoke-others', answer: 'lost' })
  expect(await end({ kind: 'others', count: 2 }, password)).toEqual({ status: 'done' })
  const restarted = await startApp()
  expect(await restarted.listSessions()).toMatchObject([{ current: true }])
})

test('a phone links Google to its account, and takes it off again', async () => {
  const email = 'linking@kavro.test'
  const client = await signedIn(email)
  const { link, unlink } = await import('@/features/signInMethods/googleLink')
  atGoogle = 'private@gmail.com'
  const linkWith = async (typed: string) => {
    service.control.expireAccessTokens()
    return link(await askGoogle(client, 'reauth'), typed)
  }
  expect(await linkWith('wrong')).toEqual({ status: 'password' })
  service.control.fault({ path: '/auth/google/connect', answer: 'lost' })
  expect(await linkWith(password)).toMatchObject({ status: 'done', methods: { google: true } })
  expect(await linkWith(password)).toEqual({ status: 'already-linked' })

  await client.logout()
  const step = await client.googleSignIn(await askGoogle(client, 'signin'))
  expect(step).toMatchObject({ kind: 'signed-in', result: { user: { email } } })
  expect(await unlink('wrong')).toEqual({ status: 'password' })
  expect(await unlink(password)).toMatchObject({ status: 'done', methods: { google: false } })
})

test('an account without a password proves itself with Google', async () => {
  const client = await startApp()
  const { end } = await import('@/features/sessions/ending')
  atGoogle = 'no.password@gmail.com'
  const terms = { mainCurrency: 'EUR', locale: 'en' } as const
  await client.googleSignIn({ ...(await askGoogle(client, 'signin')), ...terms })
  await client.googleSignIn(await askGoogle(client, 'signin'))

  const others = { kind: 'others', count: 1 } as const
  expect(await end(others, password)).toEqual({ status: 'google-required' })
  atGoogle = 'somebody.else@gmail.com'
  const wrongPerson = await askGoogle(client, 'reauth')
  expect(await end(others, { google: wrongPerson })).toEqual({ status: 'google-stale' })
  atGoogle = 'no.password@gmail.com'
  service.control.expireAccessTokens()
  const google = await askGoogle(client, 'reauth')
  expect(await end(others, { google })).toEqual({ status: 'done' })
  expect(await client.listSessions()).toHaveLength(1)
})
