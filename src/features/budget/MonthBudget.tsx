import { useState } from 'react'
import type { AmountMinor } from '@/core'
import { hasReserve, type ReadyBudgetView } from '@/data/budget/budgetView'
import type { CategoryRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { ReportEntry } from '@/shell/navigation/ReportEntry'
import { AppText, Card, Notice } from '@/ui'
import { Box, Row, type StyleProps } from '@/ui/layer'
import { AmountRow } from '@/ui/lists/AmountRow'
import { StatTile } from '@/ui/lists/StatTile'
import { DockSpacer, ScreenScroll, WideScroll } from '@/ui/page/scroll'
import { useSyncRefreshControl } from '@/ui/page/useSyncRefreshControl'
import { ScopeSwitcher } from '@/ui/scope/ScopeSwitcher'
import type { SpaceView } from '@/ui/scope/useSpaceView'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { WebDense } from '@/ui/theme/wide'
import { AskButton } from '../question/AskButton'
import { AllocationEditor } from './AllocationEditor'
import { ALLOCATION_KINDS, type AllocationKind, groupByKind, reserveTitleOf } from './allocations'
import { BudgetCategoryRow, EnvelopeSection } from './EnvelopeRows'
import { OptionalMoney } from './OptionalMoney'
import { LIMIT_TILE_FRAME, PERIOD_LIMIT_TEXT } from './PeriodFigures'
import { PeriodLimitCard } from './PeriodLimitCard'
import { periodFigures } from './periodFigures'
import { ReserveCard } from './ReserveCard'

type Month = {
  space: SpaceView
  budget: ReadyBudgetView
  categories: readonly CategoryRecord[]
}
type MonthLayout = Month & { onEdit: (category: CategoryRecord) => void }

/** A month's budget, with all that can be planned in it. */
export function MonthBudget(month: Month) {
  const { current, currentAllocations } = month.budget
  const [edited, setEdited] = useState<CategoryRecord | null>(null)
  const Layout = useWideWeb() ? WideMonth : PhoneMonth
  return (
    <>
      <Layout {...month} onEdit={setEdited} />
      {edited && (
        <AllocationEditor
          key={current.id}
          categoryId={edited.id}
          categoryName={edited.name}
          budgetPeriodId={current.id}
          allocation={currentAllocations.find(({ categoryId }) => categoryId === edited.id)}
          mainCurrency={current.currency}
          onClose={() => setEdited(null)}
        />
      )}
    </>
  )
}

function PhoneMonth({ space, budget, categories, onEdit }: MonthLayout) {
  const { t } = useTranslation()
  const { current } = budget
  const groups = groupByKind(categories, budget.currentAllocations)
  return (
    <ScreenScroll bg="$background" refreshControl={useSyncRefreshControl()}>
      <Box p="$lg" gap="$lg">
        <ScopeSwitcher view={space} />
        <ExcludedNote budget={budget} />
        <PeriodLimitCard
          key={current.id}
          period={current}
          mainCurrency={current.currency}
          figures={periodFigures(budget)}
        />
        <AskButton />
        <Card>
          <SummaryRow
            label={t('budget.discretionaryPool')}
            value={budget.pool}
            currency={current.currency}
          />
        </Card>
        {hasReserve(budget) && <Reserve budget={budget} categories={categories} />}
        <ReportEntry />
        <OverLimit budget={budget} />
      </Box>
      {ALLOCATION_KINDS.map((kind) => (
        <Group key={kind} kind={kind} categories={groups[kind]} budget={budget} onEdit={onEdit} />
      ))}
      {groups.unbudgeted.length > 0 && (
        <Group kind="unbudgeted" categories={groups.unbudgeted} budget={budget} onEdit={onEdit} />
      )}
      <DockSpacer />
    </ScreenScroll>
  )
}

function WideMonth({ space, budget, categories, onEdit }: MonthLayout) {
  const { t } = useTranslation()
  const { current, pool } = budget
  const groups = groupByKind(categories, budget.currentAllocations)
  return (
    <WideScroll>
      <WebDense on>
        <Box testID="budget-wide-parts" p="$lg" gap="$xl">
          <Row testID="budget-toolbar" alignItems="center" gap="$sm">
            <ScopeSwitcher view={space} compact />
            <Box flex={1} />
            <ReportEntry variant="link" />
            <AskButton />
          </Row>
          <ExcludedNote budget={budget} />
          <PeriodLimitCard
            key={current.id}
            layout="tiles"
            period={current}
            mainCurrency={current.currency}
            figures={periodFigures(budget)}
            trailing={
              <StatTile
                testID="budget-pool"
                label={t('budget.discretionaryPool')}
                frame={LIMIT_TILE_FRAME}
              >
                <OptionalMoney
                  amount={pool}
                  currency={current.currency}
                  size={PERIOD_LIMIT_TEXT.tile}
                />
              </StatTile>
            }
          />
          <OverLimit budget={budget} />
          <Row flexWrap="wrap" alignItems="flex-start" gap="$lg">
            {ALLOCATION_KINDS.map((kind) => (
              <Box key={kind} {...COLUMN}>
                <Group kind={kind} categories={groups[kind]} budget={budget} onEdit={onEdit} />
              </Box>
            ))}
            {hasReserve(budget) && (
              <Box {...COLUMN}>
                <Reserve budget={budget} categories={categories} />
              </Box>
            )}
          </Row>
          {groups.unbudgeted.length > 0 && (
            <Box borderRadius="$card" overflow="hidden">
              <Group
                kind="unbudgeted"
                categories={groups.unbudgeted}
                budget={budget}
                onEdit={onEdit}
                perRow={4}
              />
            </Box>
          )}
        </Box>
      </WebDense>
      <DockSpacer />
    </WideScroll>
  )
}

/** Columns share a row as long as each stays wide enough for its amounts. */
const COLUMN = {
  flexGrow: 1,
  flexShrink: 1,
  flexBasis: 280,
  minWidth: 280,
  borderRadius: '$card',
  overflow: 'hidden',
} as const satisfies StyleProps

/** The categories of one kind, or those not yet in the budget. */
function Group({
  kind,
  categories,
  budget,
  onEdit,
  perRow = 1,
}: Pick<MonthLayout, 'budget' | 'categories' | 'onEdit'> & {
  kind: AllocationKind | 'unbudgeted'
  perRow?: number
}) {
  const { t } = useTranslation()
  const inBudget = kind !== 'unbudgeted'
  return (
    <EnvelopeSection
      title={t(inBudget ? `budget.kind.${kind}` : 'budget.unbudgeted')}
      columns={inBudget && categories.length > 0}
    >
      {categories.length === 0 && (
        <AppText size="$bodyS" color="$textTertiary" px="$lg" py="$md">
          {t('budget.emptyKind')}
        </AppText>
      )}
      <Row flexWrap="wrap">
        {categories.map((category) => (
          <Box key={category.id} width={`${100 / perRow}%`}>
            <BudgetCategoryRow
              testID={`budget-cat-${category.id}`}
              name={category.name}
              icon={category.icon}
              envelope={budget.envelopeFor(category.id)}
              currency={budget.current.currency}
              onPress={() => onEdit(category)}
            />
          </Box>
        ))}
      </Row>
    </EnvelopeSection>
  )
}

/** One amount of the month, or that there is none without a limit. */
export function SummaryRow({
  label,
  value,
  currency,
}: {
  label: string
  value: AmountMinor | null
  currency: string
}) {
  return (
    <AmountRow
      label={
        <AppText size="$label" color="$textSecondary">
          {label}
        </AppText>
      }
    >
      <OptionalMoney amount={value} currency={currency} size="$moneyS" />
    </AmountRow>
  )
}

function Reserve({ budget, categories }: Pick<Month, 'budget' | 'categories'>) {
  const { t } = useTranslation()
  return (
    <ReserveCard
      {...budget.reserve}
      total={budget.reserved}
      currency={budget.current.currency}
      titleOf={(item) => reserveTitleOf(item, categories, t)}
    />
  )
}

function ExcludedNote({ budget: { excluded } }: Pick<Month, 'budget'>) {
  return (
    <ExcludedRowsNote count={excluded.periods + excluded.allocations + excluded.transactions} />
  )
}

function OverLimit({ budget }: Pick<Month, 'budget'>) {
  const { t } = useTranslation()
  if (!budget.overLimit) return null
  return <Notice testID="budget-over-limit" tone="danger" text={t('budget.overLimit')} />
}
