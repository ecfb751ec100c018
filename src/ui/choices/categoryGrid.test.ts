import { expect, test } from 'vitest'
import { categoryGridColumns, chunkRows } from './categoryGrid'

test.each([
  [600, true, 3],
  [1000, true, 5],
  [375, true, 2],
  [0, true, 2],
  [2000, false, 2],
])('a grid %i wide, adaptive %s, has %i columns', (width, adaptive, columns) => {
  expect(categoryGridColumns(width, 8, adaptive)).toBe(columns)
})

test('the last row holds the rest', () => {
  expect(chunkRows([1, 2, 3, 4, 5], 2)).toEqual([[1, 2], [3, 4], [5]])
  expect(chunkRows([], 2)).toEqual([])
})
