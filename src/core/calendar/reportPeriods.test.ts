import { describe, expect, it } from 'vitest'
import {
  isNewerReportPeriod,
  lastCompletedReportPeriod,
  reportPeriodEnd,
  reportPeriodRange,
  reportSendDay,
} from './reportPeriods'

describe('report periods', () => {
  it.each([
    ['week', '2024-06-05', 'monday', '2024-05-27', '2024-05-27', '2024-06-02'],
    ['week', '2024-06-05', 'sunday', '2024-05-26', '2024-05-26', '2024-06-01'],
    ['week', '2024-06-03', 'monday', '2024-05-27', '2024-05-27', '2024-06-02'],
    ['month', '2024-03-01', 'monday', '2024-02', '2024-02-01', '2024-02-29'],
    ['month', '2025-01-10', 'monday', '2024-12', '2024-12-01', '2024-12-31'],
  ] as const)(
    'finds the last full %s before %s (%s)',
    (kind, today, weekStart, key, start, end) => {
      expect(lastCompletedReportPeriod(kind, today, weekStart)).toEqual({ key, start, end })
      expect(reportPeriodRange(kind, key)).toEqual({ key, start, end })
    },
  )

  it.each([
    ['month', '2024-13'],
    ['month', '2024-00'],
    ['month', '2024-2'],
    ['week', '2024-05'],
  ] as const)('knows no %s %s', (kind, key) => {
    expect(reportPeriodEnd(kind, key)).toBeUndefined()
  })

  it('sends a week after one day and a month after two', () => {
    expect(reportSendDay('week', { end: '2024-06-02' })).toBe('2024-06-03')
    expect(reportSendDay('month', { end: '2024-02-29' })).toBe('2024-03-02')
  })

  it('reports each period once', () => {
    const march = { end: '2024-03-31' }
    expect(isNewerReportPeriod('month', march, '2024-02')).toBe(true)
    expect(isNewerReportPeriod('month', march, '2024-03')).toBe(false)
    expect(isNewerReportPeriod('month', march, 'damaged')).toBe(true)
    expect(isNewerReportPeriod('month', march)).toBe(true)
  })
})
