import { expect, test } from 'vitest'
import { apiErrorMessages, emailCodeAttemptsLeft, rateLimitRetryAfterSec } from './errorBodies'
import { apiErrorCodeFromBody } from './errors'

test.each([
  // What the body says comes first, but only with the status of its code.
  [401, '/auth/refresh', { code: 'account_deleted' }, 'account_deleted'],
  [403, '/crud', { code: 'password_invalid' }, 'password_invalid'],
  [426, '/crud', { code: 'client_outdated' }, 'client_outdated'],
  [426, '/crud', null, 'unexpected'],
  [409, '/auth/google', { code: 'google_link_required' }, 'google_link_required'],
  [401, '/crud', { code: 'google_link_required' }, 'unauthorized'],
  [
    409,
    '/reports/subscriptions',
    { code: 'report_subscription_exists' },
    'report_subscription_exists',
  ],
  [422, '/crud', { code: 'email_code_invalid' }, 'email_code_invalid'],
  [400, '/crud', { code: 'email_code_invalid' }, 'validation'],
  [403, '/crud', { code: 'constructor' }, 'unexpected'],
  [429, '/crud', { code: 'registration_rate_limited', retryAfter: 5 }, 'registration_rate_limited'],
  [429, '/crud', { code: 'registration_rate_limited', retryAfter: 0 }, 'rate_limited'],
  [429, '/auth/login', { code: 'login_rate_limited', retryAfter: 5 }, 'rate_limited'],
  // Otherwise status and path decide.
  [0, '/crud', { code: 'account_deleted' }, 'network'],
  [401, '/auth/web/refresh', null, 'session_expired'],
  [401, '/auth/google/link', null, 'invalid_credentials'],
  [401, '/auth/login?next=1', null, 'unauthorized'],
  [403, '/account', null, 'password_invalid'],
  [403, '/crud', 'text', 'unexpected'],
  [404, '/auth/sign-in-methods', null, 'google_disabled'],
  [404, '/auth/google/status', null, 'unexpected'],
  [409, '/auth/google/connect', null, 'unexpected'],
  [409, '/auth/register', null, 'email_taken'],
  [410, '/auth/password-reset/confirm', null, 'reset_link_invalid'],
  [410, '/auth/web/google/confirm', null, 'registration_code_invalid'],
  [410, '/crud', null, 'unexpected'],
  [429, '/auth/register/resend', null, 'registration_rate_limited'],
  [418, '/crud', null, 'unexpected'],
  [501, '/crud', null, 'not_implemented'],
  [503, '/crud', null, 'server'],
])('%i on %s with %j is %s', (status, path, body, code) => {
  expect(apiErrorCodeFromBody(status, path, body)).toBe(code)
})

test('a retry delay counts only as whole seconds of a rate limit', () => {
  const delay = (retryAfter: unknown, code = 'login_rate_limited') =>
    rateLimitRetryAfterSec({ code, retryAfter })
  expect(delay(30)).toBe(30)
  expect(delay(30, 'registration_rate_limited')).toBe(30)
  expect([delay(0), delay(1.5), delay('30'), delay(30, 'other')]).toEqual([null, null, null, null])
})

test('no attempts left is an answer, a damaged count is none', () => {
  const left = (attemptsLeft: number) =>
    emailCodeAttemptsLeft({ code: 'email_code_invalid', attemptsLeft })
  expect([left(0), left(-1), left(2.5)]).toEqual([0, null, null])
})

test('messages are the texts that a body carries', () => {
  expect(apiErrorMessages({ message: ['a', 1, 'b'] })).toEqual(['a', 'b'])
  expect(apiErrorMessages({ message: 'a' })).toEqual(['a'])
  expect(apiErrorMessages('a')).toEqual([])
})
