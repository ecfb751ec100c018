import { expect, test } from 'vitest'
import { i18n } from '@/i18n'
import { ApiError } from '@/services'
import { ErasureUnclearError, UnsentWritesError } from '@/sync'
import { erasureRefusalOf, refusalNotice } from './refusal'

test.each<[unknown, string | null]>([
  [new UnsentWritesError(1), '1 entry is not sent yet. Wait until it is sent and try again'],
  [new UnsentWritesError(3), '3 entries are not sent yet. Wait until they are sent and try again'],
  [new ApiError('network', 0), 'No connection to the server. Nothing was deleted, try again later'],
  // It may all be gone.
  [new ErasureUnclearError(), 'No connection to the server'],
  [new ApiError('rate_limited', 429, [], 90), 'Too many attempts. Try again in 2 min.'],
  [new TypeError('broken'), 'Something went wrong. Nothing was deleted, try again later'],
  [new ApiError('password_invalid', 403), null],
  [new ApiError('reauth_google_required', 403), null],
])('%s', (error, notice) => {
  expect(refusalNotice(erasureRefusalOf(error), i18n.t.bind(i18n))).toBe(notice)
})
