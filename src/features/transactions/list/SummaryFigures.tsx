import type { PeriodSummary } from '@/core'
import type { Scope } from '@/data/scope/scope'
import { useTranslation } from '@/i18n'
import { AppText, Money } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { AmountRow } from '@/ui/lists/AmountRow'
import { StatTile } from '@/ui/lists/StatTile'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { summaryFigures } from './periodSummary'

/** What went out and came in: lines of a card, or tiles in the wide layout. */
export function SummaryFigures({
  summary,
  currency,
  scope,
}: {
  summary: PeriodSummary
  currency: string
  scope: Scope
}) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const Figure = wide ? FigureTile : FigureLine
  const shown = summaryFigures(summary, scope.kind).map(({ id, label, amount }) => (
    <Figure
      key={id}
      id={id}
      label={t(label)}
      amount={amount}
      currency={currency}
      net={id === 'net'}
    />
  ))
  return (
    <Box gap={wide ? '$sm' : '$xs'}>
      {wide ? (
        <Row testID="tx-summary-tiles" gap="$lg">
          {shown}
        </Row>
      ) : (
        shown
      )}
      {summary.otherMain > 0 && (
        <AppText testID="tx-summary-epoch" size="$bodyS" color="$textSecondary">
          {t('dashboard.totalExcludesEpoch', { count: summary.otherMain })}
        </AppText>
      )}
    </Box>
  )
}

interface FigureProps {
  id: string
  label: string
  amount: number
  currency: string
  /** The result of the others, which stands out and always has its sign. */
  net: boolean
}

function FigureLine({ id, label, amount, currency, net }: FigureProps) {
  return (
    <AmountRow
      testID={`tx-summary-${id}`}
      accessible
      label={<AppText color="$textSecondary">{label}</AppText>}
    >
      <Money
        amount={amount}
        currency={currency}
        size={net ? '$moneyM' : '$moneyS'}
        explicitSign={net}
        align="end"
      />
    </AmountRow>
  )
}

function FigureTile({ id, label, amount, currency, net }: FigureProps) {
  return (
    <StatTile testID={`tx-summary-${id}`} label={label}>
      <Money amount={amount} currency={currency} size="$moneyL" explicitSign={net} fit />
    </StatTile>
  )
}
