import { expect, test } from 'vitest'
import { i18n } from '@/i18n'
import { ApiError } from '@/services'
import { LocalDataUntouchedError } from '@/sync'
import { authErrorText, registrationRetryAfter } from './errorTexts'

const refused = (code: ApiError['code'], retryAfterSec: number | null = null) =>
  new ApiError(code, 429, [], retryAfterSec)

test.each([
  [refused('registration_rate_limited', 60), 'Too often. Try again in 1 min.'],
  [refused('registration_rate_limited', 61), 'Too often. Try again in 2 min.'],
  [refused('registration_rate_limited'), 'Too often. Try again in 1 min.'],
  [refused('rate_limited', 600), 'Too many attempts. Try again in 10 min.'],
  [refused('rate_limited'), 'Too many attempts. Try again in a minute.'],
  [refused('google_disabled'), 'Google is not responding. Try again later'],
  [refused('not_implemented'), 'Something went wrong'],
  [new LocalDataUntouchedError('wipe'), expect.stringContaining('Sync is off')],
  [new TypeError('x is undefined'), 'Something went wrong'],
])('%s reads "%s"', async (error, text) => {
  await i18n.changeLanguage('en')
  expect(authErrorText(error, i18n.t)).toEqual(text)
})

test('only a refused registration holds back the next one', () => {
  expect(
    [
      refused('registration_rate_limited', 3600),
      refused('registration_rate_limited'),
      refused('rate_limited', 3600),
      new Error(),
    ].map(registrationRetryAfter),
  ).toEqual([3600, 60, null, null])
})
