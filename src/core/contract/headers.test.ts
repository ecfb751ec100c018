/*
 * Checks how header values are read and which request paths have the web client's protocol number
 * checked, with cases at the edges of each pattern.
 */
import { expect, test } from 'vitest'
import {
  isRotationAttemptId,
  isWebProtocolGatedPath,
  parseCapabilities,
  parseWebProtocol,
} from './headers'

test('capabilities are trimmed, lower-cased and counted once', () => {
  expect(parseCapabilities(' Spaces ,,FX,spaces,new-one')).toEqual(
    new Set(['spaces', 'fx', 'new-one']),
  )
  expect(parseCapabilities(undefined)).toEqual(new Set())
})

test.each([
  ['a'.repeat(22), true],
  ['a'.repeat(128), true],
  ['a'.repeat(21), false],
  ['a'.repeat(129), false],
  [`${'a'.repeat(22)}=`, false],
])('rotation attempt %s: %s', (id, expected) => {
  expect(isRotationAttemptId(id)).toBe(expected)
})

// One to nine digits are read as a decimal number, so '007' gives 7. Ten digits give null whatever
// their value.
test.each([
  ['007', 7],
  ['999999999', 999_999_999],
  ['1234567890', null],
  ['-1', null],
  ['1.0', null],
  ['', null],
])('web protocol %j is %s', (header, expected) => {
  expect(parseWebProtocol(header)).toBe(expected)
})

// Query, letter case and trailing slashes go first: '/AUTH/PowerSync-Token//?x=1' becomes
// '/auth/powersync-token', which is gated though other paths under '/auth' are not. '/authority'
// merely begins with the same letters.
test.each([
  ['/auth/powersync-token', true],
  ['/AUTH/PowerSync-Token//?x=1', true],
  ['/crud', true],
  ['/authority', true],
  ['/.well-known', true],
  ['//', true],
  ['', true],
  ['/auth', false],
  ['/auth/login', false],
  ['/reports/unsubscribe?token=a', false],
  ['/health', false],
  ['/health/db', false],
  ['/.well-known/jwks.json', false],
])('path %j is gated: %s', (path, expected) => {
  expect(isWebProtocolGatedPath(path)).toBe(expected)
})
