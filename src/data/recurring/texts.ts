import type { CivilDay } from '@/core'
import { type DatePrefs, formatDate } from '@/i18n'

type RowTexts = {
  note?: string | null | undefined
  category?: string | null | undefined
  frequency?: string | null | undefined
  account?: string | null | undefined
}

/** What the row of a recurring item says: its best name, and below it the rest. */
export function recurringRowText({ note, category, frequency, account }: RowTexts): {
  title: string
  details: string
} {
  const label = note || category
  const details = label ? [frequency, account] : [account]
  return { title: label || frequency || '', details: details.filter(Boolean).join(' · ') }
}

/** The day on which an item is due next. */
export const nextRunText = (day: CivilDay, now: Date, prefs: DatePrefs): string =>
  formatDate(day, 'dayMonthYear', prefs, now)
