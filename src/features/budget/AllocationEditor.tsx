import { useState } from 'react'
import {
  createBudgetAllocation,
  softDeleteBudgetAllocation,
  updateBudgetAllocation,
} from '@/data/access/budget'
import type { BudgetAllocationRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { changedFields } from '@/shell/leaving/formChanges'
import { AppText, Button, MoneyField, SegmentedControl, Sheet } from '@/ui'
import { Buttons } from '@/ui/controls/Buttons'
import { rowValueName } from '@/ui/fields/InlineRow'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { amountFaultText, parsePlanned } from '@/ui/fields/typedAmount'
import { useSaving } from '@/ui/fields/useSaving'
import { Box, Row } from '@/ui/layer'
import { LiveNotice } from '@/ui/states/LiveNotice'
import { ALLOCATION_KINDS, type AllocationKind } from './allocations'

/** The sheet that plans a category's money for a period, or takes it out of the budget. */
export function AllocationEditor({
  categoryId,
  categoryName,
  budgetPeriodId,
  allocation,
  mainCurrency,
  onClose,
}: {
  categoryId: string
  categoryName: string
  budgetPeriodId: string
  /** None for a category that is not in the budget yet. */
  allocation: BudgetAllocationRecord | undefined
  mainCurrency: string
  onClose: () => void
}) {
  const { t, locale } = useTranslation()
  const [opened] = useState(allocation)
  const [kind, setKind] = useState<AllocationKind>(opened?.kind ?? 'flexible')
  const [carryOver, setCarryOver] = useState(opened?.carryOver ?? true)
  const [amount, setAmount] = useState(() =>
    typeof opened?.plannedAmount === 'number'
      ? formatMinorForInput(opened.plannedAmount, mainCurrency, locale)
      : '',
  )
  const planned = kind !== 'discretionary'
  const carried = t(carryOver ? 'common.on' : 'common.off')
  const saving = useSaving<'amount'>(onClose, t('budget.saveFailed'))

  const write = (plannedAmount: number | null) => {
    const plan = { kind, plannedAmount, carryOver }
    return saving.save(
      () =>
        opened && allocation
          ? updateBudgetAllocation(
              allocation.id,
              changedFields(opened, plan, ['kind', 'plannedAmount']),
            )
          : createBudgetAllocation({ budgetPeriodId, categoryId, ...plan }),
      { place: planned ? 'amount' : undefined },
    )
  }

  const save = () => {
    if (!planned) return write(null)
    const typed = parsePlanned(amount, mainCurrency)
    if (typed.ok) return write(typed.amount)
    saving.refuse(amountFaultText(typed, t), 'amount')
  }

  return (
    <Sheet
      testID="allocation-editor"
      title={categoryName}
      onClose={onClose}
      footer={
        <Buttons>
          <Button testID="allocation-save" onPress={save}>
            {t('form.save')}
          </Button>
          <Button variant="tonal" onPress={onClose}>
            {t('common.cancel')}
          </Button>
          {allocation && (
            <Button
              variant="danger"
              onPress={() => saving.save(() => softDeleteBudgetAllocation(allocation.id))}
            >
              {t('budget.remove')}
            </Button>
          )}
        </Buttons>
      }
    >
      <Box px="$lg" paddingBottom="$lg" gap="$lg">
        <SegmentedControl
          items={ALLOCATION_KINDS.map((value) => ({
            value,
            label: t(`budget.kind.${value}`),
            testID: `kind-${value}`,
          }))}
          value={kind}
          onChange={setKind}
        />
        {planned && (
          <>
            <MoneyField
              testID="allocation-amount"
              label={t('budget.planned', { currency: mainCurrency })}
              currency={mainCurrency}
              fontSize="$moneyL"
              placeholder="0"
              autoFocus={!allocation}
              value={amount}
              onChangeValue={setAmount}
              onSubmitEditing={save}
              error={saving.errorAt('amount')}
            />
            <Row alignItems="center" justifyContent="space-between" gap="$md">
              <AppText flexShrink={1}>{t('budget.carryOver')}</AppText>
              <Button
                variant="tonal"
                aria-label={rowValueName(t('budget.carryOver'), carried)}
                onPress={() => setCarryOver(!carryOver)}
              >
                {carried}
              </Button>
            </Row>
          </>
        )}
        <LiveNotice testID="allocation-failed" text={saving.errorAt()} />
      </Box>
    </Sheet>
  )
}
