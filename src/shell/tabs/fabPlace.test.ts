import { expect, test } from 'vitest'
import { fabBottom } from './fabPlace'

test.for([
  ['before the tab bar is measured', [34], 68 + 34 + 16],
  ['over the tab bar', [34, 0, 72], 72 + 34 + 16],
  ['over the status dock and its hairline', [34, 40, 72], 72 + 34 + 1 + 40 + 16],
] as const)('the add button stands %s', ([_where, [inset, dock, bar], bottom]) => {
  expect(fabBottom(inset, dock, bar)).toBe(bottom)
})
