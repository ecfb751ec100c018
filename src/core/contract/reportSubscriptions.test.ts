/*
 * Pins the accepted zone names, the two cross-field rules of the request bodies and the
 * subscription limit.
 */
import { expect, test } from 'vitest'
import {
  createReportSubscriptionSchema,
  maxReportSubscriptions,
  reportTimeZoneSchema,
  updateReportSubscriptionSchema,
} from './reportSubscriptions'

// A lone name fails for want of a slash, and "Europe/" for want of text after it. "Europe/" has 7
// characters, so 57 more reach the limit of 64 and 58 exceed it.
test.each([
  ['Europe/Moscow', true],
  ['America/Argentina/Buenos_Aires', true],
  ['Etc/GMT+3', true],
  ['utc', true],
  ['Moscow', false],
  ['Europe/', false],
  [`Europe/${'a'.repeat(57)}`, true],
  [`Europe/${'a'.repeat(58)}`, false],
])('time zone %s: %s', (zone, expected) => {
  expect(reportTimeZoneSchema.safeParse(zone).success).toBe(expected)
})

// Both bodies differ only in channel, so the push failure can come from the refinement alone.
test('only an e-mail can be detailed', () => {
  const body = { spaceId: null, period: 'week', detailed: true, timeZone: null }
  expect(createReportSubscriptionSchema.safeParse({ ...body, channel: 'email' }).success).toBe(true)
  const push = createReportSubscriptionSchema.safeParse({ ...body, channel: 'push' })
  expect(push.error?.issues[0]?.message).toBe('detailed is email only')
})

// Null clears the zone and differs from undefined, which means "leave as is".
test('an update changes something; a null time zone does', () => {
  expect(updateReportSubscriptionSchema.safeParse({ timeZone: null }).success).toBe(true)
  const empty = updateReportSubscriptionSchema.safeParse({})
  expect(empty.error?.issues[0]?.message).toBe('nothing to update')
})

// A negative count is treated as 0 spaces.
test('each budget has one subscription per period and channel', () => {
  expect([
    maxReportSubscriptions(0),
    maxReportSubscriptions(1),
    maxReportSubscriptions(-1),
  ]).toEqual([4, 8, 4])
})
