import { useState } from 'react'
import { type Budget, hasReserve } from '@/data/budget/budget'
import type { CategoryRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { ReportEntry } from '@/shell/navigation/ReportEntry'
import { AppText, Card, Notice } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { LayerSlot } from '@/ui/layers/layerTurn'
import { AmountRow } from '@/ui/lists/AmountRow'
import { Columns } from '@/ui/lists/Columns'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { OtherMainNote } from '@/ui/states/OtherMainNote'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { AskButton } from '../question/AskButton'
import { AllocationEditor } from './AllocationEditor'
import { ALLOCATION_KINDS, type AllocationKind, groupByKind, reserveTitleOf } from './allocations'
import { BudgetCategoryRow, EnvelopeSection } from './EnvelopeRows'
import { OptionalMoney } from './OptionalMoney'
import { PeriodLimitCard } from './PeriodLimitCard'
import { ReserveCard } from './ReserveCard'

type Month = { budget: Budget; categories: readonly CategoryRecord[] }

/** A month's budget, with all that can be planned in it. */
export function MonthBudget({ budget, categories }: Month) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const [edited, setEdited] = useState<CategoryRecord | null>(null)
  const { current, currentAllocations, excluded } = budget
  const groups = groupByKind(categories, currentAllocations)
  const reserve = hasReserve(budget) && <Reserve budget={budget} categories={categories} />
  return (
    <>
      <ExcludedRowsNote count={excluded.periods + excluded.allocations + excluded.transactions} />
      <OtherMainNote count={budget.otherMain} currency={current.currency} />
      <PeriodLimitCard key={current.id} budget={budget} />
      {!wide && (
        <>
          <AskButton testID="budget-can-i-spend" />
          <PoolCard budget={budget} />
          {reserve}
          <ReportEntry />
        </>
      )}
      {budget.overLimit && (
        <Notice testID="budget-over-limit" tone="danger" text={t('budget.overLimit')} />
      )}
      <Columns>
        {ALLOCATION_KINDS.map((kind) => (
          <Box key={kind} gap="$lg">
            <Group kind={kind} categories={groups[kind]} budget={budget} onEdit={setEdited} />
            {/* What is set aside covers the fixed envelopes first. */}
            {wide && kind === 'fixed' && reserve}
          </Box>
        ))}
      </Columns>
      {groups.unbudgeted.length > 0 && (
        <Columns>
          <Group
            kind="unbudgeted"
            categories={groups.unbudgeted}
            budget={budget}
            onEdit={setEdited}
            perRow={wide ? 4 : 1}
          />
        </Columns>
      )}
      <LayerSlot>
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
      </LayerSlot>
    </>
  )
}

/** The categories of one kind, or those not yet in the budget. */
function Group({
  kind,
  categories,
  budget,
  onEdit,
  perRow = 1,
}: Month & {
  kind: AllocationKind | 'unbudgeted'
  onEdit: (category: CategoryRecord) => void
  perRow?: number
}) {
  const { t } = useTranslation()
  const inBudget = kind !== 'unbudgeted'
  return (
    <EnvelopeSection
      title={t(inBudget ? `budget.kind.${kind}` : 'budget.unbudgeted')}
      columns={categories.some(({ id }) => budget.envelopeFor(id).planned !== null)}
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

/** What the limit leaves beside all that is planned. */
function PoolCard({ budget }: { budget: Budget }) {
  const { t } = useTranslation()
  return (
    <Card>
      <AmountRow
        label={
          <AppText size="$label" color="$textSecondary">
            {t('budget.discretionaryPool')}
          </AppText>
        }
      >
        <OptionalMoney amount={budget.pool} currency={budget.current.currency} size="$moneyS" />
      </AmountRow>
    </Card>
  )
}

function Reserve({ budget, categories }: Month) {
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
