import type { CivilDay } from '@/core'
import type { RecurringBlockReason } from '@/data/recurring/blocks'
import { presetOf } from '@/data/recurring/presets'
import type { RecurringTransactionRecord } from '@/data/schema/records'
import { type DatePrefs, formatDate, type PlainMessageKey, type Translate } from '@/i18n'

/** The names behind a template's ids, as far as they are known. */
type TemplateNames = {
  category?: string | undefined
  /** The space that a contribution goes to. */
  space?: string | null | undefined
}

/**
 * What a template is called: by its note, else by what it is for, else by how often it is due.
 * `frequency` is for the line below the title, and empty when the title says it.
 */
export function recurringTexts(
  { type, note, rrule }: RecurringTransactionRecord,
  { category, space }: TemplateNames,
  t: Translate,
): { title: string; frequency: string } {
  const contribution = space
    ? t('recurring.contributionTitle', { space })
    : t('recurring.contributionTitleUnknown')
  const title = note || (type === 'contribution' ? contribution : category)
  const frequency = t(`recurring.preset.${presetOf(rrule)}`)
  return title ? { title, frequency } : { title: frequency, frequency: '' }
}

/** The day on which a template is due next, in words. */
export const nextRunText = (day: CivilDay, today: Date, prefs: DatePrefs): string =>
  formatDate(day, 'dayMonthYear', prefs, today)

export type RecurringState = { text: PlainMessageKey; warning: boolean }

/** Whether a template posts by itself or reminds, or else what keeps it from posting. */
export function recurringState(
  { id, autoPost }: RecurringTransactionRecord,
  blocked: ReadonlyMap<string, RecurringBlockReason>,
): RecurringState {
  const reason = blocked.get(id)
  if (reason) return { text: `recurring.blocked.${reason}`, warning: true }
  return { text: autoPost ? 'recurring.auto' : 'recurring.reminder', warning: false }
}
