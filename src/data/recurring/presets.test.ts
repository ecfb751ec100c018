import { expect, test } from 'vitest'
import { startOfLocalDay as day } from '@/i18n'
import { buildRecurring, buildRecurringAfter, presetOf, RECURRING_PRESETS } from './presets'

test('every preset makes a rule that reads back as the same preset', () => {
  // A Thursday.
  const anchor = day('2026-03-05')
  const rules = RECURRING_PRESETS.map((preset) => buildRecurring(preset, anchor, anchor).rrule)
  expect(rules).toEqual([
    'FREQ=DAILY',
    'FREQ=WEEKLY;BYDAY=MO,TU,WE,TH,FR',
    'FREQ=WEEKLY;BYDAY=SA,SU',
    'FREQ=WEEKLY;BYDAY=TH',
    'FREQ=WEEKLY;INTERVAL=2;BYDAY=TH',
    'FREQ=WEEKLY;INTERVAL=4;BYDAY=TH',
    'FREQ=MONTHLY;BYMONTHDAY=5',
    'FREQ=MONTHLY;BYMONTHDAY=31',
    'FREQ=MONTHLY;INTERVAL=3;BYMONTHDAY=5',
    'FREQ=YEARLY;BYMONTH=3;BYMONTHDAY=5',
  ])
  expect(rules.map(presetOf)).toEqual(RECURRING_PRESETS)
})

test.each([
  ['FREQ=WEEKLY;INTERVAL=2;BYDAY=FR,TH,WE,TU,MO', 'weekdays'],
  ['FREQ=WEEKLY;INTERVAL=3;BYDAY=MO,TH', 'weekly'],
  ['FREQ=MONTHLY;INTERVAL=3;BYMONTHDAY=31', 'quarterly'],
  ['FREQ=HOURLY', 'monthly'],
])('the rule %s is shown as "%s"', (rrule, preset) => {
  expect(presetOf(rrule)).toBe(preset)
})

test.each([
  ['monthly', '2026-05-10', '2026-05-10', '2026-05-10', '2026-06-10'],
  ['daily', '2026-05-01', '2026-05-10', '2026-05-10', '2026-05-10'],
  ['every2weeks', '2026-05-04', '2026-05-06', '2026-05-18', '2026-05-18'],
  ['monthEnd', '2026-01-31', '2026-02-01', '2026-02-28', '2026-02-28'],
] as const)('%s from %s, made on %s, is due on %s, or after its own day on %s', (...row) => {
  const [preset, anchor, from, first, firstAfter] = row
  expect(buildRecurring(preset, day(anchor), day(from)).nextDate).toBe(first)
  expect(buildRecurringAfter(preset, day(anchor), day(from)).nextDate).toBe(firstAfter)
})
