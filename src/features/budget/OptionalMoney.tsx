import type { AmountMinor } from '@/core'
import { useTranslation } from '@/i18n'
import { AppText, Money } from '@/ui'
import type { TextSize } from '@/ui/layer'

/** A limit, or an amount that there is only with one. */
export function OptionalMoney({
  amount,
  currency,
  size,
  testID,
}: {
  amount: AmountMinor | null
  currency: string
  size: TextSize
  testID?: string
}) {
  const { t } = useTranslation()
  if (amount !== null)
    return <Money testID={testID} amount={amount} currency={currency} size={size} fit />
  return (
    <AppText size={size} color="$textTertiary">
      {t('budget.noLimit')}
    </AppText>
  )
}
