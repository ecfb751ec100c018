/*
 * Checks which screens a push may open, by exact match, and which device tokens can be registered.
 */
import { expect, test } from 'vitest'
import { isPushUrl, registerPushDeviceSchema } from './push'

test.each([
  ['/', true],
  ['/space', true],
  ['/space/', false],
  ['/space?id=1', false],
  ['/Space', false],
  ['/login', false],
  [undefined, false],
])('a push may open %j: %s', (url, expected) => {
  expect(isPushUrl(url)).toBe(expected)
})

// The pattern runs from "!" to "~", which leaves out the space; 4096 characters are still allowed.
test.each([
  ['a'.repeat(4096), true],
  ['a'.repeat(4097), false],
  ['a b', false],
  ['', false],
])('device token %#', (token, expected) => {
  expect(registerPushDeviceSchema.safeParse({ platform: 'ios', token }).success).toBe(expected)
})
