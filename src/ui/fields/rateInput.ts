import { formatDecimal, fxRateToString, parseDecimal, type RateString, toSignificant } from '@/core'
import type { DateLocale } from '@/i18n'

/**
 * A rate as the text that prefills an input. Give it the stored text: a number has lost digits.
 */
export function formatFxRateInput(rate: number | string, locale: DateLocale): string {
  const text = typeof rate === 'number' ? fxRateToString(rate) : rate.trim()
  const match = /^(\d+)(?:\.(\d+))?$/.exec(text)
  if (!match) return text
  const [, whole, fraction = ''] = match
  const digits = fraction.replace(/0+$/, '')
  return digits ? `${whole}${locale === 'ru' ? ',' : '.'}${digits}` : `${whole}`
}

const SHOWN_DIGITS = 6

/** A rate before and after a change: in full where they would else read the same. */
export function formatRateChange(
  { before, after }: { before: RateString; after: RateString },
  locale: DateLocale,
): { before: string; after: string } {
  const shown = { before: formatRate(before, locale), after: formatRate(after, locale) }
  if (shown.before !== shown.after) return shown
  return { before: formatFxRateInput(before, locale), after: formatFxRateInput(after, locale) }
}

/** A rate to be read in a sentence, where its last digits would only be in the way. */
export function formatRate(rate: RateString, locale: DateLocale): string {
  const value = parseDecimal(rate)
  const shown = value ? formatDecimal(toSignificant(value, SHOWN_DIGITS)) : rate
  return formatFxRateInput(shown, locale)
}
