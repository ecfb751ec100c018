import type { Locale } from '@/core'
import type { Translate } from '@/i18n'
import { formatRate } from '@/ui/fields/rateInput'
import type { Reading } from './reading'

/** What an amount in another currency takes from the account or brings to it; null while unknown. */
export function crossText(
  { entry, cross, crossPreview }: Reading,
  t: Translate,
  locale: Locale,
): string | null {
  if (!cross || !crossPreview) return null
  const { debited } = crossPreview
  const rate = { ...cross, rate: formatRate(crossPreview.rate, locale) }
  return entry.type === 'income'
    ? t('form.cross.previewIncome', { ...rate, credited: debited })
    : t('form.cross.preview', { ...rate, debited })
}
