import { expect, test, vi } from 'vitest'
import { rememberLast } from './useMade'

test('makes something anew only from other things than last time', () => {
  const remember = rememberLast<object>()
  const make = vi.fn(() => ({}))
  const rows: unknown[] = []

  const first = remember([rows, 1], make)
  expect(remember([rows, 1], make)).toBe(first)
  expect(make).toHaveBeenCalledTimes(1)

  const others = [[rows, 2], [rows], [rows, undefined], [[], undefined]]
  for (const from of others) remember(from, make)
  expect(make).toHaveBeenCalledTimes(1 + others.length)
})
