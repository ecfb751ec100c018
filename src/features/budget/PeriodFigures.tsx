import type { ReactNode } from 'react'
import type { AmountMinor } from '@/core'
import { type PlainMessageKey, useTranslation } from '@/i18n'
import { AppText, Money, ProgressBar } from '@/ui'
import { Box, type StyleProps, type TextStyleToken } from '@/ui/layer'
import { AmountRow } from '@/ui/lists/AmountRow'
import { StatTile } from '@/ui/lists/StatTile'
import type { PeriodLimitFigures } from './limitFigures'

/** The text sizes of the limit card, which its placeholder copies. */
export const PERIOD_LIMIT_TEXT = {
  title: '$label',
  value: '$moneyL',
  figureLabel: '$body',
  figure: '$moneyM',
  tile: '$moneyL',
} as const satisfies Record<string, TextStyleToken>

/** Tiles share a row as long as each stays wide enough for its amount. */
export const LIMIT_TILE_FRAME = { flexBasis: 200 } as const satisfies StyleProps

/** How far a limit has been used, in rows below one another. */
export function PeriodFigures({
  figures,
  currency,
}: {
  figures: PeriodLimitFigures
  currency: string
}) {
  const { t } = useTranslation()
  return (
    <Box gap="$md">
      <UsageBar figures={figures} />
      {figureList(figures).map(({ testID, label, amount, tone, note }) => (
        <PeriodFigure key={testID} testID={testID} label={t(label)} note={note && t(note)}>
          <Money
            amount={amount}
            currency={currency}
            size={PERIOD_LIMIT_TEXT.figure}
            tone={tone}
            align="end"
          />
        </PeriodFigure>
      ))}
      <ReserveNote figures={figures} />
    </Box>
  )
}

/** One row: what the figure is, and the figure; a note stands below it. */
function PeriodFigure({
  label,
  note,
  children,
  testID,
}: {
  label: string
  note?: string | undefined
  children: ReactNode
  testID: string
}) {
  return (
    <Box testID={testID} accessible>
      <AmountRow
        label={
          <AppText size={PERIOD_LIMIT_TEXT.figureLabel} color="$textSecondary">
            {label}
          </AppText>
        }
      >
        {children}
      </AmountRow>
      {note && (
        <AppText size="$bodyS" color="$textSecondary" textAlign="right">
          {note}
        </AppText>
      )}
    </Box>
  )
}

/** The same figures as tiles side by side. */
export function PeriodFigureTiles({
  figures,
  currency,
}: {
  figures: PeriodLimitFigures
  currency: string
}) {
  const { t } = useTranslation()
  return figureList(figures).map(({ testID, label, amount, tone, note }) => (
    <StatTile
      key={testID}
      testID={testID}
      label={t(label)}
      tone={testID === 'period-free' ? 'hero' : 'surface'}
      frame={LIMIT_TILE_FRAME}
    >
      <Money amount={amount} currency={currency} size={PERIOD_LIMIT_TEXT.tile} tone={tone} fit />
      {note && (
        <AppText size="$caption" color="$textSecondary">
          {t(note)}
        </AppText>
      )}
    </StatTile>
  ))
}

export function UsageBar({ figures: { usage, barTone } }: { figures: PeriodLimitFigures }) {
  return <ProgressBar testID="period-limit-usage" value={usage} tone={barTone} />
}

/** Says that "left" means what is left after the payments still to come. */
export function ReserveNote({ figures: { reserved } }: { figures: PeriodLimitFigures }) {
  const { t } = useTranslation()
  if (reserved <= 0) return null
  return (
    <AppText testID="period-reserve" size="$bodyS" color="$textSecondary">
      {t('dashboard.reserveNote')}
    </AppText>
  )
}

type Figure = {
  testID: string
  label: PlainMessageKey
  amount: AmountMinor
  tone?: 'expense'
  note?: PlainMessageKey
}

/** What was spent, what is left, and how fast it may go or why it may not. */
function figureList({ spent, free, pace, over }: PeriodLimitFigures): Figure[] {
  return [
    { testID: 'period-spent', label: 'budget.spent', amount: spent },
    { testID: 'period-free', label: 'budget.leftInTotal', amount: free },
    paceFigure(pace, over),
  ]
}

function paceFigure(pace: AmountMinor, over: PeriodLimitFigures['over']): Figure {
  if (!over) return { testID: 'period-pace', label: 'budget.perDay', amount: pace }
  const { amount } = over
  return over.reason === 'limit'
    ? { testID: 'period-over-limit', label: 'dashboard.overLimitBy', amount, tone: 'expense' }
    : {
        testID: 'period-over-reserve',
        label: 'dashboard.noFreeLeft',
        amount,
        note: 'dashboard.setAsideForMandatory',
      }
}
