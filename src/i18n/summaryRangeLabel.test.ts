import { expect, test } from 'vitest'
import { summaryRange } from '@/core'
import { defaultDatePrefs, i18n, summaryRangeLabel } from '.'

const now = new Date(2024, 11, 31, 12)

test.each([
  ['week', '2024-12-31', 'Dec 30 - Jan 5 2025'],
  ['week', '2024-12-25', 'Dec 23 - Dec 29'],
  ['week', '2023-12-25', 'Dec 25 - Dec 31 2023'],
  ['month', '2024-02-29', 'February 2024'],
  ['quarter', '2024-03-31', 'Q1 2024'],
  ['quarter', '2024-10-01', 'Q4 2024'],
  ['year', '2023-07-01', '2023'],
] as const)('the %s of %s is called "%s"', (kind, day, label) => {
  const range = summaryRange(kind, day, 0, 'monday')
  expect(summaryRangeLabel(range, defaultDatePrefs('en'), i18n.t, now)).toBe(label)
})
