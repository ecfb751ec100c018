import type { ReactNode } from 'react'
import type { AmountMinor } from '@/core'
import { useTranslation } from '@/i18n'
import { AppText, Card, Money } from '@/ui'
import { Box, Row } from '@/ui/layer'
import type { PlannedItem } from './localDayMath'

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
  fixedBeyondPlanned: AmountMinor
  withoutRate: number
  total: AmountMinor
  currency: string
  titleOf: (item: PlannedItem) => string
}) {
  const { t } = useTranslation()
  const detailsOf = ({ count, pending }: PlannedItem) => {
    const times = t('budget.reserve.times', { count })
    return pending > 0 ? `${times} · ${t('budget.reserve.pending')}` : times
  }
  return (
    <Card testID="budget-reserve" gap="$md">
      <Row alignItems="baseline" justifyContent="space-between" gap="$md">
        <AppText size="$titleS" role="heading" aria-level={2} flexShrink={1}>
          {t('budget.reserve.title')}
        </AppText>
        <Money testID="budget-reserve-total" amount={total} currency={currency} />
      </Row>
      <AppText size="$bodyS" color="$textSecondary">
        {t('budget.reserve.hint')}
      </AppText>
      {items.map((item) => (
        <ReserveLine
          key={item.templateId}
          testID={`budget-reserve-item-${item.templateId}`}
          title={titleOf(item)}
          amount={item.amountMain}
          currency={currency}
        >
          <AppText size="$bodyS" color="$textSecondary">
            {detailsOf(item)}
          </AppText>
        </ReserveLine>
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

function ReserveLine({
  title,
  amount,
  currency,
  children,
  testID,
}: {
  title: string
  amount: AmountMinor
  currency: string
  children?: ReactNode
  testID: string
}) {
  return (
    <Row testID={testID} accessible justifyContent="space-between" alignItems="baseline" gap="$md">
      <Box flexShrink={1}>
        <AppText>{title}</AppText>
        {children}
      </Box>
      <Money amount={amount} currency={currency} size="$moneyS" />
    </Row>
  )
}
