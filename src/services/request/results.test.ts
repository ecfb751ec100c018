import { beforeEach, expect, it, vi } from 'vitest'
import { createMcpKey, decideOAuthConsent, loadOAuthConsent } from '../api/connectedAiResults'
import { endSession, loadSessions } from '../api/sessionResults'
import { unlinkGoogleAccount } from '../api/signInMethodsResults'
import { setSession } from '../session/session'
import { answer, installFakeService } from '../testing/fakeService'

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  installFakeService(() => answer(204))
  await setSession({ userId: 'anna', email: 'a', accessToken: 'a1', refreshToken: 'r1' })
})

const actions = {
  endSession: () => endSession('id', 'password'),
  createMcpKey: () => createMcpKey('name', true, 'password'),
  approve: () => decideOAuthConsent('request', true, true, 'password'),
  loadOAuthConsent: () => loadOAuthConsent('request'),
  unlinkGoogleAccount: () => unlinkGoogleAccount('password'),
}

it.each([
  ['endSession', 403, 'password_invalid', { status: 'password' }],
  ['endSession', 403, 'password_required', { status: 'failed' }],
  ['endSession', 429, 'any', { status: 'limited', retryAfterSec: null }],
  ['endSession', 0, '', { status: 'offline' }],
  ['createMcpKey', 403, 'mcp_not_allowed', { status: 'not-allowed' }],
  ['createMcpKey', 409, 'mcp_key_limit', { status: 'key-limit' }],
  ['createMcpKey', 403, 'password_required', { status: 'password-required' }],
  ['createMcpKey', 404, 'any', { status: 'unavailable' }],
  ['approve', 403, 'password_invalid', { status: 'password' }],
  ['approve', 410, 'expired_request', { status: 'refused', reason: 'expired_request' }],
  ['loadOAuthConsent', 404, 'any', { status: 'refused', reason: 'unavailable' }],
  ['loadOAuthConsent', 400, 'any', { status: 'refused', reason: 'invalid_request' }],
  ['unlinkGoogleAccount', 409, 'google_unlink_last_method', { status: 'last-method' }],
] as const)('%s refused with %i %j', async (action, status, code, result) => {
  installFakeService(() => (status === 0 ? Promise.reject(new Error()) : answer(status, { code })))
  expect(await actions[action]()).toEqual(result)
})

it('fails, and does not throw, on an answer it cannot read', async () => {
  installFakeService(() => answer(200, { sessions: 'many' }))
  expect(await loadSessions()).toMatchObject({ status: 'failed', error: expect.any(Error) })
})

it('never grants anything with a refusal', async () => {
  const { calls } = installFakeService(() => answer(200, { redirectTo: 'https://client.test' }))
  const decided = await decideOAuthConsent('request', false, true, 'password')
  expect(decided).toEqual({ status: 'redirect', redirectTo: 'https://client.test' })
  expect(calls[0]?.body).toEqual({ request: 'request', approve: false, write: false })
})
