/*
 * Pins how sign-in input is cleaned and which bodies are refused, for the native and web variants
 * alike. It also covers proofs of identity, and the difference between the open answer schemas
 * that clients use and their strict twins.
 */
import { expect, test } from 'vitest'
import { reauthProofSchema, sessionRevokeProofSchema } from './proofs'
import {
  emailSchema,
  googleSignInSchema,
  loginSchema,
  normalizeRegistrationCode,
  webGoogleSignInSchema,
  webLoginSchema,
} from './signInRequests'
import { authResultResponseSchema, authResultResponseStrictSchema } from './signInResults'

// The cleaning must come before the address check, since the surrounding spaces would fail it. The
// parsed value is the cleaned one, so callers should use the result and not their input.
test('an address is trimmed and lower-cased before it is checked', () => {
  expect(emailSchema.parse('  Ann@Example.COM ')).toBe('ann@example.com')
  expect(emailSchema.safeParse('ann').success).toBe(false)
})

// Extending a strict schema keeps it strict: the web variant accepts remember, even requires it,
// but still refuses extra. Seven characters fall one short of the password minimum.
test('sign-in bodies carry nothing beyond their fields', () => {
  const login = { email: 'ann@example.com', password: '12345678' }
  expect(loginSchema.safeParse(login).success).toBe(true)
  expect(loginSchema.safeParse({ ...login, password: '1234567' }).success).toBe(false)
  expect(loginSchema.safeParse({ ...login, remember: true }).success).toBe(false)
  expect(webLoginSchema.safeParse({ ...login, remember: true }).success).toBe(true)
  expect(webLoginSchema.safeParse(login).success).toBe(false)
  expect(webLoginSchema.safeParse({ ...login, remember: true, extra: 1 }).success).toBe(false)
})

// Both terms or neither pass. With just one, the issue's path names the absent field, not the one
// that was sent.
test.each([
  [{}, []],
  [{ mainCurrency: 'EUR', locale: 'en' }, []],
  [{ mainCurrency: 'EUR' }, ['locale']],
  [{ locale: 'en' }, ['mainCurrency']],
])('a Google sign-in with the terms %j misses %j', (terms, missing) => {
  const body = { idToken: 'token', nonce: 'nonce', ...terms }
  const native = googleSignInSchema.safeParse(body)
  const web = webGoogleSignInSchema.safeParse({ ...body, remember: false })
  // The web schema is built from the shared fields and attaches the check itself, so both are run
  // here. A successful parse has no error, hence the fallback to an empty list.
  for (const result of [native, web]) {
    expect(result.error?.issues.map((issue) => issue.path.join('.')) ?? []).toEqual(missing)
  }
})

// All whitespace goes before the length is measured, so a line break inside a pasted code does no
// harm. The full-width digits have the right length but fall outside [0-9].
test.each([
  ['123 456', '123456'],
  [' 12345\n6', '123456'],
  ['12345', null],
  ['1234567', null],
  ['12345a', null],
  ['１２３４５６', null],
])('typed code %j is %s', (typed, code) => {
  expect(normalizeRegistrationCode(typed)).toBe(code)
})

// An empty object proves nothing for reauthentication, yet is valid for revoking a session.
test('a proof is a password or a Google sign-in, never both', () => {
  const google = { idToken: 'token', nonce: 'nonce' }
  expect(reauthProofSchema.parse({ password: 'x' })).toEqual({ password: 'x' })
  expect(reauthProofSchema.parse({ google })).toEqual({ google })
  expect(reauthProofSchema.safeParse({ password: 'x', google }).success).toBe(false)
  expect(reauthProofSchema.safeParse({}).success).toBe(false)
  expect(sessionRevokeProofSchema.parse({})).toEqual({})
})

test('clients overlook new fields of an answer, the strict twin refuses them at every level', () => {
  const user = {
    id: '0190a1b2-c3d4-7000-8000-000000000001',
    email: 'ann@example.com',
    createdAt: '2024-01-01T00:00:00Z',
  }
  const result = {
    user,
    tokens: { accessToken: 'a', refreshToken: 'r' },
    account: { hasData: false, mainCurrency: null },
  }
  expect(authResultResponseSchema.parse({ ...result, extra: 1 })).toEqual(result)
  expect(authResultResponseStrictSchema.parse(result)).toEqual(result)
  // The nested case below needs its own strict user schema: strictness on the outer object doesn't
  // reach into the objects it holds.
  expect(authResultResponseStrictSchema.safeParse({ ...result, extra: 1 }).success).toBe(false)
  expect(
    authResultResponseStrictSchema.safeParse({ ...result, user: { ...user, extra: 1 } }).success,
  ).toBe(false)
})
