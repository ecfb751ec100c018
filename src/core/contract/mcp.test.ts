/*
 * Checks the small rules around assistant access: key hints, scopes, consent errors, cleaned user
 * text, and when an expense is refused or a reserve needs a warning.
 */
import { expect, test } from 'vitest'
import {
  mcpConsentErrorFromBody,
  mcpExpenseDateRefusal,
  mcpKeyHint,
  mcpReserveWarning,
  parseMcpScope,
} from './mcp'
import { mcpUserText } from './mcpUserText'

// The prefix has 10 characters, so the hint is the first 14 of the key.
test('a hint shows the prefix and four characters of the secret', () => {
  expect(mcpKeyHint('kavro_key_abcdefgh')).toBe('kavro_key_abcd')
})

test('a scope is "personal" or a space id', () => {
  const spaceId = '0190A1B2-C3D4-7000-8000-00000000000F'
  expect(parseMcpScope('personal')).toBe('personal')
  expect(parseMcpScope(spaceId)).toBe(spaceId.toLowerCase())
  expect(parseMcpScope('Personal')).toBeNull()
  expect(parseMcpScope(spaceId.replaceAll('-', ''))).toBeNull()
})

test('an unknown refusal is no consent error', () => {
  expect(mcpConsentErrorFromBody({ code: 'expired_request' })).toBe('expired_request')
  expect(mcpConsentErrorFromBody({ code: 'other' })).toBeNull()
  expect(mcpConsentErrorFromBody(null)).toBeNull()
})

// Length is counted in code points, and the family emoji has five. With a limit of 6, one is kept
// for "…": 'ab' takes 2, the emoji would make 7, so the cut comes before it.
test.each([
  ['family emoji stay whole', '👨‍👩‍👧 home', 20, '👨‍👩‍👧 home'],
  ['invisible marks go', '\ufeffa\u200fb', 20, 'ab'],
  ['breaks become one space', ' a\r\n\t\u2028b ', 20, 'a b'],
  ['nothing visible', '\n\u200f\t', 20, ''],
  ['five letters fit', 'abcde', 5, 'abcde'],
  ['six are shortened', 'abcdef', 5, 'abcd…'],
  ['no cut inside an emoji', 'ab👨‍👩‍👧cd', 6, 'ab…'],
])('user text: %s', (_name, text, maxLength, expected) => {
  expect(mcpUserText(text, maxLength)).toBe(expected)
})

test('an expense is refused from tomorrow on and when its push would come too late', () => {
  const now = Date.UTC(2024, 5, 10, 12)
  // Three days back plus the margin of ten minutes: 7 June, 12:10 UTC. That very instant still
  // passes; one millisecond earlier doesn't.
  const oldest = now - 3 * 86_400_000 + 600_000
  const refusal = (day: string, instant: number) =>
    mcpExpenseDateRefusal(day, '2024-06-10', now, instant)
  // The day is compared before the instant, so even instant 0 gives 'in_future' here.
  expect(refusal('2024-06-11', 0)).toBe('in_future')
  expect(refusal('2024-06-07', oldest)).toBeNull()
  expect(refusal('2024-06-07', oldest - 1)).toBe('too_old')
})

test('a warning counts the payments without a rate', () => {
  expect(mcpReserveWarning(0)).toBeNull()
  expect(mcpReserveWarning(2)?.message).toMatch(/^2 recurring payment\(s\) have no exchange rate/)
})
