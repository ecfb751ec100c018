/*
 * Checks that endpoint paths are distinct and correctly built, the form of unsubscribe tokens, and
 * which tables clients may write.
 */
import { expect, test } from 'vitest'
import { API_PATHS, isReportUnsubscribeToken, SPACE_PATHS } from './paths'
import { isWritableTable } from './tables'

test('no two endpoints share a path', () => {
  const paths = Object.values(API_PATHS)
  // The set drops repeats, so two endpoints with one path would make the lists differ.
  expect(paths).toEqual([...new Set(paths)])
})

test('a member path names the space first', () => {
  expect(SPACE_PATHS.member('space-1', 'user-1')).toBe('/spaces/space-1/members/user-1')
})

// Without the "m" flag, "$" matches only at the very end, so a newline after 43 good characters
// fails too.
test.each([
  ['a'.repeat(43), true],
  [`${'a'.repeat(41)}_-`, true],
  ['a'.repeat(42), false],
  ['a'.repeat(44), false],
  [`${'a'.repeat(42)}=`, false],
  [`${'a'.repeat(43)}\n`, false],
  [43, false],
])('unsubscribe token %j: %s', (value, expected) => {
  expect(isReportUnsubscribeToken(value)).toBe(expected)
})

test.each([
  ['accounts', true],
  ['fx_rate_overrides', true],
  ['Accounts', false],
  ['spaces', false],
  ['space_members', false],
  ['fx_rates', false],
  ['sync_rejections', false],
])('clients may write %s: %s', (table, expected) => {
  expect(isWritableTable(table)).toBe(expected)
})
