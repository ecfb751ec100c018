/*
 * Lists what is set aside this month: one line per planned item, then the fixed money beyond those
 * items, then a warning about items without a rate. The card does no sums of its own: total,
 * amounts and counts come from the caller, which must keep them consistent. The last two parts
 * appear only above zero, while the heading and total are shown even for an empty list.
 */
import type { AmountMinor } from '@/core'
import type { PlannedItem } from '@/data/budget/localDayMath'
import { useTranslation } from '@/i18n'
import { AppText, Card, Money } from '@/ui'
import { AmountRow } from '@/ui/lists/AmountRow'

/** The money that is already spoken for this month, and by what. */
export function ReserveCard({
  items,
  fixedBeyondPlanned,
  withoutRate,
  total,
  currency,
  titleOf,
}: {
  items: readonly PlannedItem[]
  /**
   * Zero or less hides the line.
   */
  fixedBeyondPlanned: AmountMinor
  /**
   * A count, not an amount: it is passed to the translation as the number to word.
   */
  withoutRate: number
  total: AmountMinor
  currency: string
  titleOf: (item: PlannedItem) => string
}) {
  const { t } = useTranslation()
  // With count 3 and pending 1, the result is the text for three times, then " · " and the pending
  // text; with pending 0, only the first part.
  const detailsOf = ({ count, pending }: PlannedItem) => {
    const times = t('budget.reserve.times', { count })
    return pending > 0 ? `${times} · ${t('budget.reserve.pending')}` : times
  }
  return (
    <Card testID="budget-reserve" gap="$md">
      <AmountRow
        label={
          <AppText size="$titleS" role="heading" aria-level={2}>
            {t('budget.reserve.title')}
          </AppText>
        }
      >
        <Money testID="budget-reserve-total" amount={total} currency={currency} />
      </AmountRow>
      <AppText size="$bodyS" color="$textSecondary">
        {t('budget.reserve.hint')}
      </AppText>
      {items.map((item) => (
        <ReserveLine
          key={item.templateId}
          testID={`budget-reserve-item-${item.templateId}`}
          title={titleOf(item)}
          details={detailsOf(item)}
          amount={item.amountMain}
          currency={currency}
        />
      ))}
      {fixedBeyondPlanned > 0 && (
        <ReserveLine
          testID="budget-reserve-fixed"
          title={t('budget.reserve.fixedBeyond')}
          amount={fixedBeyondPlanned}
          currency={currency}
        />
      )}
      {withoutRate > 0 && (
        <AppText testID="budget-reserve-without-rate" size="$bodyS" color="$warningText">
          {t('budget.reserve.withoutRate', { count: withoutRate })}
        </AppText>
      )}
    </Card>
  )
}

/**
 * Marked accessible, so that a screen reader takes title, details and amount as one element.
 */
function ReserveLine({
  title,
  details,
  amount,
  currency,
  testID,
}: {
  title: string
  details?: string
  amount: AmountMinor
  currency: string
  testID: string
}) {
  return (
    <AmountRow
      testID={testID}
      accessible
      label={
        <>
          <AppText>{title}</AppText>
          {details && (
            <AppText size="$bodyS" color="$textSecondary">
              {details}
            </AppText>
          )}
        </>
      }
    >
      <Money amount={amount} currency={currency} size="$moneyS" />
    </AmountRow>
  )
}
