import { useTranslation } from '@/i18n'
import { AppText } from '../text/AppText'

/**
 * Tells that a month's figures do without some expenses. The month keeps the currency it began in:
 * what is recorded after the main currency has changed can't be added to it.
 */
export function OtherMainNote({ count, currency }: { count: number; currency: string }) {
  const { t } = useTranslation()
  if (count <= 0) return null
  return (
    <AppText testID="other-main-note" size="$bodyS" color="$warningText">
      {t('budget.otherMain', { count, currency })}
    </AppText>
  )
}
