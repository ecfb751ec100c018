import { expect, test } from 'vitest'
import type { z } from 'zod'
import { momentSchema } from './basicFields'
import {
  categoryDescriptionInputSchema,
  currencyCodeSchema,
  isoDateSchema,
  timeFormatSchema,
  transactionAmountSchema,
} from './fields'

/** The cleaned value, or the messages of a refusal. */
function read(schema: z.ZodType, value: unknown): unknown {
  const result = schema.safeParse(value)
  return result.success ? result.data : result.error.issues.map((issue) => issue.message)
}

test('a currency code keeps its letter case', () => {
  expect(read(currencyCodeSchema, 'eur')).toBe('eur')
  expect(read(currencyCodeSchema, 'EU')).toEqual(['Unknown currency code'])
  expect(read(currencyCodeSchema, 'QQQ')).toEqual(['Unknown currency code'])
})

test.each([
  ['2024-02-29', '2024-02-29'],
  ['2023-02-29', ['Invalid calendar date']],
  ['2024-04-31', ['Invalid calendar date']],
  ['2024-13-01', ['Invalid calendar date']],
  ['2024-1-01', ['Expected calendar date as YYYY-MM-DD']],
  ['24-01-01', ['Expected calendar date as YYYY-MM-DD']],
])('day %s reads as %j', (day, expected) => {
  expect(read(isoDateSchema, day)).toEqual(expected)
})

test.each([
  '2024-03-01T12:00:00.000Z',
  '2024-03-01T14:00+02:00',
  Date.UTC(2024, 2, 1, 12),
  new Date('2024-03-01T12:00:00Z'),
])('%s is a moment', (value) => {
  expect(read(momentSchema, value)).toEqual(new Date('2024-03-01T12:00:00Z'))
})

test.each([null, true, '', '5', 'soon', '2024-02-30T00:00:00Z', Number.NaN, 1e20, new Date('x')])(
  '%s is no moment',
  (value) => {
    expect(read(momentSchema, value)).toEqual(['Invalid date'])
  },
)

test('a blank category description is none, and blanks around it do not count', () => {
  const longest = 'a'.repeat(200)
  expect(read(categoryDescriptionInputSchema, '  ')).toBeNull()
  expect(read(categoryDescriptionInputSchema, null)).toBeNull()
  expect(read(categoryDescriptionInputSchema, ` ${longest} `)).toBe(longest)
  expect(categoryDescriptionInputSchema.safeParse(`${longest}a`).success).toBe(false)
})

test('an amount is a whole number above zero', () => {
  const accepted = [1, 2 ** 53, 0, -1, 1.5, '1'].filter(
    (amount) => transactionAmountSchema.safeParse(amount).success,
  )
  expect(accepted).toEqual([1, 2 ** 53])
})

test('the 24-hour clock is offered first', () => {
  expect(timeFormatSchema.options).toEqual(['24', '12'])
})
