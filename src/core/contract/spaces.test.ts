/*
 * Pins how typed invite codes are mended, and how null and 0 differ in contribution amounts.
 */
import { expect, test } from 'vitest'
import {
  inviteCodeSchema,
  spaceContributionResponseSchema,
  spaceContributionSchema,
} from './spaces'

const id = '0190a1b2-c3d4-7000-8000-000000000001'

test.each([
  ['ab12-cd34', 'AB12CD34'],
  ['oOiI lL0\u00a01', '00111101'],
  ['ABCD123', null],
  ['ABCD12345', null],
  ['ABCD123U', null],
])('typed invite code %j is %s', (typed, code) => {
  const result = inviteCodeSchema.safeParse(typed)
  expect(result.data ?? null).toBe(code)
  if (code === null) expect(result.error?.issues[0]?.message).toBe('Invalid invite code')
})

// Null can't retire a template, while 2 ** 53 is one above the largest safe integer.
test.each([
  [{ amountMinor: 0 }, []],
  [{ amountMinor: null }, []],
  [{ amountMinor: 5, retireTemplateId: id }, []],
  [{ amountMinor: null, retireTemplateId: id }, ['retireTemplateId requires an amount']],
  [{ amountMinor: 2 ** 53 }, ['Amount out of range']],
])('contribution %j gives %j', (terms, messages) => {
  const result = spaceContributionSchema.safeParse({ currency: 'EUR', ...terms })
  expect(result.error?.issues.map((issue) => issue.message) ?? []).toEqual(messages)
})

// An amount of 0 counts as set and so needs a currency.
test('an agreed amount and its currency come together', () => {
  const answer = (amountMinor: number | null, currency: string | null) =>
    spaceContributionResponseSchema.safeParse({
      spaceId: id,
      userId: id,
      amountMinor,
      currency,
      answeredAt: '2024-01-01T00:00:00Z',
      contributionSeq: 0,
    }).success
  expect([answer(null, null), answer(0, 'EUR'), answer(0, null)]).toEqual([true, true, false])
})
