import { type Ref, useEffect, useRef, useState } from 'react'
import type { View } from 'react-native'
import { updateBudgetPeriod } from '@/data/access/budget'
import type { Budget } from '@/data/budget/budget'
import type { BudgetPeriodRecord } from '@/data/schema/records'
import { formatDate, useDateFormatPrefs, useTranslation } from '@/i18n'
import { AppText, Button, Card, MoneyField } from '@/ui'
import { focusForReader } from '@/ui/a11y/a11y'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { amountFaultText, parseLimit } from '@/ui/fields/typedAmount'
import { useSaving } from '@/ui/fields/useSaving'
import { Box, Row, type TextSize } from '@/ui/layer'
import { StatTile } from '@/ui/lists/StatTile'
import { useRowStacked } from '@/ui/theme/useRowStacked'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { periodFigures } from './limitFigures'
import { OptionalMoney } from './OptionalMoney'
import {
  LIMIT_TILE_FRAME,
  PERIOD_LIMIT_TEXT,
  PeriodFigures,
  PeriodFigureTiles,
  ReserveNote,
  UsageBar,
} from './PeriodFigures'

/**
 * The limit of the month, which can be changed in place, and how far it is used: a card on phones,
 * a row of tiles in the wide layout. What was typed belongs to that one period: mount the card with
 * the period's id as `key`.
 */
export function PeriodLimitCard({ budget }: { budget: Budget }) {
  const { t } = useTranslation()
  const period = budget.current
  const { currency, totalLimit } = period
  const figures = periodFigures(budget)
  const month = formatDate(period.periodStart, 'monthGenitive', useDateFormatPrefs())
  const name = t('budget.limitOf', { month })
  const nameWithCurrency = `${name} (${currency})`
  // The tab names its currency here, whether there is a limit or not. An amount does so by itself,
  // and a tile has little room for more than the month beside its button.
  const title = totalLimit === null ? nameWithCurrency : name
  const [editor, setEditor] = useState<'unused' | 'open' | 'closed'>('unused')
  const [typed, setTyped] = useState<string | null>(null)
  const tiles = useWideWeb()
  const edit = () => setEditor('open')
  // The editor takes the button's place, and gives the focus back with it.
  const editButton = useRef<View>(null)
  useEffect(() => {
    if (editor === 'closed') focusForReader(editButton)
  }, [editor])
  const limit = (size: TextSize) => (
    <OptionalMoney
      testID="period-limit-value"
      amount={totalLimit}
      currency={currency}
      size={size}
    />
  )

  if (editor === 'open') {
    return (
      <Card testID="period-limit-card" gap="$md" maxW={tiles ? '$formMax' : undefined}>
        <CardTitle>{nameWithCurrency}</CardTitle>
        <LimitEditor
          period={period}
          label={nameWithCurrency}
          typed={typed}
          onType={setTyped}
          large={!tiles}
          onClose={() => setEditor('closed')}
        />
      </Card>
    )
  }
  if (tiles) {
    return (
      <Box testID="period-limit-tiles" gap="$sm">
        <Row testID="period-limit-tiles-row" flexWrap="wrap" gap="$lg">
          <StatTile
            frame={LIMIT_TILE_FRAME}
            label={title}
            labelTestID="period-limit-title"
            labelRole="heading"
            labelAction={<EditButton ref={editButton} density="dense" onPress={edit} />}
            footer={figures && <UsageBar figures={figures} />}
          >
            {limit(PERIOD_LIMIT_TEXT.tile)}
          </StatTile>
          {figures && <PeriodFigureTiles figures={figures} currency={currency} />}
          <StatTile
            testID="budget-pool"
            label={t('budget.discretionaryPool')}
            frame={LIMIT_TILE_FRAME}
          >
            <OptionalMoney amount={budget.pool} currency={currency} size={PERIOD_LIMIT_TEXT.tile} />
          </StatTile>
        </Row>
        {figures && <ReserveNote figures={figures} />}
      </Box>
    )
  }
  return (
    <Card testID="period-limit-card" gap="$md">
      <Row alignItems="center" justifyContent="space-between" gap="$md">
        <CardTitle>{title}</CardTitle>
        <EditButton ref={editButton} onPress={edit} />
      </Row>
      {limit(PERIOD_LIMIT_TEXT.value)}
      {figures && <PeriodFigures figures={figures} currency={currency} />}
    </Card>
  )
}

function CardTitle({ children }: { children: string }) {
  return (
    <AppText
      testID="period-limit-title"
      size={PERIOD_LIMIT_TEXT.title}
      color="$textSecondary"
      role="heading"
      aria-level={2}
      flexShrink={1}
    >
      {children}
    </AppText>
  )
}

/** Half of what a finger needs beyond the title's line. */
const EDIT_OVERHANG = -14

function EditButton({
  ref,
  density,
  onPress,
}: {
  ref: Ref<View>
  density?: 'dense'
  onPress: () => void
}) {
  const { t } = useTranslation()
  // The label, not the frame around it, ends in line with the amounts below.
  return (
    <Button
      ref={ref}
      testID="period-limit-edit"
      variant="text"
      density={density}
      px="$sm"
      marginRight={-8}
      marginVertical={density ? undefined : EDIT_OVERHANG}
      onPress={onPress}
    >
      {t('budget.edit')}
    </Button>
  )
}

/** Takes another limit, or none when the field is left empty. */
function LimitEditor({
  period,
  label,
  typed,
  onType,
  large,
  onClose,
}: {
  period: BudgetPeriodRecord
  label: string
  /** Null until the stored limit is changed: until then another device may still change it. */
  typed: string | null
  onType: (text: string | null) => void
  large: boolean
  onClose: () => void
}) {
  const { t, locale } = useTranslation()
  const { currency, totalLimit } = period
  const stored = totalLimit === null ? '' : formatMinorForInput(totalLimit, currency, locale)
  const text = typed ?? stored
  const saved = () => {
    onType(null)
    onClose()
  }
  const saving = useSaving(saved, t('budget.saveFailed'))

  const save = () => {
    const limit = parseLimit(text, currency)
    if (!limit.ok) return saving.refuse(amountFaultText(limit, t))
    return saving.save(() => updateBudgetPeriod(period.id, { totalLimit: limit.amount }))
  }

  const largeText = useRowStacked()
  const width = large ? ({ flexGrow: 1, flexBasis: largeText ? '100%' : 0 } as const) : {}
  return (
    <>
      <MoneyField
        testID="period-limit"
        aria-label={label}
        currency={currency}
        family="$mono"
        fontSize={large ? '$moneyL' : undefined}
        autoFocus
        value={text}
        onChangeValue={onType}
        onSubmitEditing={save}
        error={saving.errorAt()}
      />
      <Row flexWrap="wrap" gap="$sm">
        <Button testID="period-limit-save" {...width} onPress={save}>
          {t('form.save')}
        </Button>
        <Button variant="tonal" {...width} onPress={onClose}>
          {t('common.cancel')}
        </Button>
      </Row>
    </>
  )
}
