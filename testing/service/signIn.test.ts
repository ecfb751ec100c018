/*
 * Drives a real service over HTTP through registration, sign-in, rotation, sign-out, browser
 * cookies and Google. One service is started for all the tests and shares its state between them,
 * so each test uses addresses of its own. The control object does what a client can't: it creates
 * and deletes accounts, reads the mails, causes faults and makes Google tokens. Parsing answers
 * with the schemas checks their shape along the way.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  API_PATHS,
  authResultResponseSchema,
  ROTATION_ATTEMPT_HEADER,
  tokenPairResponseSchema,
  WEB_CSRF_HEADER,
  WEB_PROTOCOL_HEADER,
  webAuthResultResponseSchema,
} from '@/core'
import { type Service, startService } from './server'
import { call } from './testClient'

/**
 * Must equal the origin that the service is started with, or the browser calls below would count
 * as foreign.
 */
const WEB_ORIGIN = 'http://localhost:8080'
const password = 'longenough'

let service: Service
beforeAll(async () => {
  // No rates are published, since nothing here reads them.
  service = await startService({ webOrigin: WEB_ORIGIN, rateDays: 0 })
})
afterAll(() => service.close())

/** A fresh account with one session. */
async function signedIn(email: string) {
  // Created directly, which skips the mailed code that a registration would need.
  service.control.createAccount({ email, password })
  const { body } = await call(service, API_PATHS.login, { body: { email, password } })
  return authResultResponseSchema.parse(body).tokens
}

/**
 * One letter stands for an attempt: "a" becomes 22 letters, a length that the service takes for an
 * attempt id. The same letter therefore means the same attempt.
 */
const refresh = (refreshToken: string, attempt: string) =>
  call(service, API_PATHS.refresh, {
    body: { refreshToken },
    headers: { [ROTATION_ATTEMPT_HEADER]: attempt.repeat(22) },
  })

test('a registration needs the mailed code, and a known address gets none', async () => {
  const email = 'new@example.com'
  const order = { email, password, mainCurrency: 'eur', locale: 'en' }
  const register = () => call(service, API_PATHS.register, { body: order })
  const confirm = (code = '') => call(service, API_PATHS.registerConfirm, { body: { email, code } })

  expect((await register()).status).toBe(202)
  const [mail] = service.control.mails({ email })
  // A wrong code is refused but doesn't use up the right one, which succeeds next.
  expect((await confirm('wrong')).status).toBe(410)
  const { body } = await confirm(mail?.code)
  // The order said "eur" in small letters; the account holds "EUR".
  expect(body).toMatchObject({ user: { email }, account: { hasData: false, mainCurrency: 'EUR' } })

  // The status is the same 202 as for a new address. Only the mailbox shows the difference, and
  // toEqual makes sure that this mail has no code.
  expect((await register()).status).toBe(202)
  expect(service.control.mails({ email }).at(-1)).toEqual({ to: email, kind: 'already-registered' })
})

test('a lost rotation is answered again; any other use of a spent token ends the session', async () => {
  const first = await signedIn('rotation@example.com')
  service.control.fault({ path: API_PATHS.refresh, answer: 'lost' })
  // The client sees a broken call and never learns the new tokens.
  await expect(refresh(first.refreshToken, 'a')).rejects.toThrow()

  // The same token and the same attempt: the service takes it for a repeat and answers with a
  // pair.
  const second = tokenPairResponseSchema.parse((await refresh(first.refreshToken, 'a')).body)
  const sessions = () => call(service, API_PATHS.sessions, { token: second.accessToken })
  expect((await sessions()).status).toBe(200)
  // A browser tab may repeat an old attempt id with a new cookie: that is a new rotation.
  expect((await refresh(second.refreshToken, 'a')).status).toBe(200)

  // The first token was spent by attempt "a", so "b" counts as misuse.
  expect((await refresh(first.refreshToken, 'b')).status).toBe(401)
  // The access token worked a moment ago and hasn't run out; it fails now because its session was
  // ended.
  expect((await sessions()).status).toBe(401)
})

test('an expired access token, a deleted account and a sign-out are told apart', async () => {
  const email = 'ending@example.com'
  const { accessToken: token, refreshToken } = await signedIn(email)
  service.control.expireAccessTokens()
  expect((await call(service, API_PATHS.sessions, { token })).status).toBe(401)

  // Expiring access tokens leaves the refresh token usable, so a fresh pair comes back before the
  // account is deleted.
  const renewed = tokenPairResponseSchema.parse((await refresh(refreshToken, 'a')).body)
  service.control.deleteAccount({ email })
  const gone = { status: 401, body: { code: 'account_deleted' } }
  expect(await call(service, API_PATHS.sessions, { token: renewed.accessToken })).toMatchObject(
    gone,
  )
  // Both kinds of token must name the deletion, so that a client can tell it from an ordinary
  // sign-out.
  expect(await refresh(renewed.refreshToken, 'b')).toMatchObject(gone)

  const other = await signedIn('leaving@example.com')
  await refresh(other.refreshToken, 'a')
  const logout = { body: { refreshToken: other.refreshToken } }
  // The token was already spent by the rotation above, yet it still identifies the session to end.
  expect((await call(service, API_PATHS.logout, logout)).status).toBe(204)
  // Attempt "a" would normally get its answer again, but an ended session is refused before
  // repeats are considered.
  expect((await refresh(other.refreshToken, 'a')).status).toBe(401)
})

test('a browser sends its cookie with the headers that only our page can set', async () => {
  const email = 'browser@example.com'
  service.control.createAccount({ email, password })
  const ours = { Origin: WEB_ORIGIN, [WEB_CSRF_HEADER]: '1' }
  const login = (headers: Record<string, string>, remember = true) =>
    call(service, API_PATHS.webLogin, { body: { email, password, remember }, headers })

  // The right origin alone isn't enough; the CSRF header is missing here.
  expect((await login({ Origin: WEB_ORIGIN })).status).toBe(403)
  const foreign = await login({ ...ours, Origin: 'http://evil.example' })
  expect(foreign.headers.get('access-control-allow-origin')).toBeNull()
  // Without Max-Age the cookie lasts only as long as the browser session, which is what declining
  // "remember" means.
  expect((await login(ours, false)).headers.get('set-cookie')).not.toContain('Max-Age')

  const { headers, body } = await login(ours)
  expect(headers.get('access-control-allow-origin')).toBe(WEB_ORIGIN)
  const cookie = headers.get('set-cookie') ?? ''
  expect(cookie).toMatch(/; Path=\/auth\/web; HttpOnly; SameSite=Strict; Max-Age=\d+$/)
  const { accessToken: token, user } = webAuthResultResponseSchema.parse(body)
  // A browser gets its refresh token in the cookie alone, never in the body.
  expect(body).not.toHaveProperty('tokens')

  // Keeps the name and value before the first semicolon, for a browser doesn't send the attributes
  // back.
  const Cookie = cookie.split(';', 1).join()
  const refreshed = { body: {}, headers: { ...ours, Cookie } }
  expect(await call(service, API_PATHS.webRefresh, refreshed)).toMatchObject({ body: { user } })

  const epoch = (extra = {}) =>
    call(service, API_PATHS.accountPersonalEpoch, { token, headers: { ...ours, ...extra } })
  // Without the protocol header a web client counts as outdated; the next call differs in that
  // header alone.
  expect(await epoch()).toMatchObject({ status: 426, body: { code: 'client_outdated' } })
  expect(await epoch({ [WEB_PROTOCOL_HEADER]: '1' })).toMatchObject({ body: { personal_epoch: 0 } })
})

test('Google leads a stranger to a new account and a known address to its password', async () => {
  // Each sign-in fetches a new nonce and has it put into the ID token, so the two match.
  const googleSignIn = async (email: string, extra = {}) => {
    const { body } = await call(service, API_PATHS.googleNonce, { body: {} })
    const nonce = String(Object(body).nonce)
    const idToken = service.control.googleIdToken({ email, nonce })
    return call(service, API_PATHS.google, { body: { idToken, nonce, ...extra } })
  }
  const terms = { mainCurrency: 'EUR', locale: 'en' }

  const stranger = await googleSignIn('stranger@gmail.com')
  expect(stranger).toMatchObject({ status: 404, body: { code: 'google_account_not_found' } })
  const { signupTicket } = Object(stranger.body)
  const signUp = { body: { signupTicket, ...terms } }
  expect((await call(service, API_PATHS.googleSignup, signUp)).status).toBe(200)
  // The ticket was used up by the successful sign-up just before.
  expect((await call(service, API_PATHS.googleSignup, signUp)).status).toBe(401)

  // Google doesn't run this mailbox, so its owner must prove it with a code.
  const email = 'own-domain@example.com'
  // The terms are sent along at once, and the answer asks for a mailed code instead of signing in.
  expect(await googleSignIn(email, terms)).toMatchObject({ status: 202, body: { email } })
  const code = service.control.mails({ email }).at(-1)?.code
  expect((await call(service, API_PATHS.googleConfirm, { body: { email, code } })).status).toBe(200)

  await signedIn('known@example.com')
  const known = await googleSignIn('known@example.com')
  // The address has an account with a password, so Google's word alone doesn't open it; the
  // password must be given once to link the two.
  expect(known).toMatchObject({ status: 409, body: { code: 'google_link_required' } })
  const { linkTicket } = Object(known.body)
  const link = (typed: string) =>
    call(service, API_PATHS.googleLink, { body: { linkTicket, password: typed } })
  expect((await link('wrong')).status).toBe(401)
  // The same ticket still works after a wrong password.
  expect((await link(password)).status).toBe(200)
  // Once linked, Google signs in without asking for the password.
  expect((await googleSignIn('known@example.com')).status).toBe(200)
})
