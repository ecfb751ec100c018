import { addCivilDays, type CivilDay, monthlyBounds, startOfWeekDay, type WeekStart } from './days'

type PeriodKind = 'week' | 'month'

/** A reported week or month; the key is "2024-02" for a month and the first day for a week. */
export type ReportPeriod = { key: string; start: CivilDay; end: CivilDay }

/** The last week or month that ended before today's began. */
export function lastCompletedReportPeriod(
  kind: PeriodKind,
  today: CivilDay,
  weekStart: WeekStart,
): ReportPeriod {
  if (kind === 'month') {
    const { start, end } = monthlyBounds(addCivilDays(monthlyBounds(today).start, -1))
    return { key: start.slice(0, 7), start, end }
  }
  const start = addCivilDays(startOfWeekDay(today, weekStart), -7)
  return { key: start, start, end: addCivilDays(start, 6) }
}

/** The last day of the keyed period; nothing for a key of another form. */
export function reportPeriodEnd(kind: PeriodKind, key: string): CivilDay | undefined {
  return reportPeriodRange(kind, key)?.end
}

/** The period of a key; nothing for a key of another form. */
export function reportPeriodRange(kind: PeriodKind, key: string): ReportPeriod | undefined {
  if (kind === 'month') {
    if (!/^[0-9]{4}-(0[1-9]|1[0-2])$/.test(key)) return undefined
    return { key, ...monthlyBounds(`${key}-01`) }
  }
  if (!/^[0-9]{4}-[0-9]{2}-[0-9]{2}$/.test(key)) return undefined
  return { key, start: key, end: addCivilDays(key, 6) }
}

/** The day on which the period's report is due. */
export function reportSendDay(kind: PeriodKind, period: Pick<ReportPeriod, 'end'>): CivilDay {
  return addCivilDays(period.end, kind === 'month' ? 2 : 1)
}

/** Whether the period ends after the one last reported. */
export function isNewerReportPeriod(
  kind: PeriodKind,
  period: Pick<ReportPeriod, 'end'>,
  lastKey?: string | null,
): boolean {
  const lastEnd = lastKey ? reportPeriodEnd(kind, lastKey) : undefined
  return lastEnd === undefined || period.end > lastEnd
}
