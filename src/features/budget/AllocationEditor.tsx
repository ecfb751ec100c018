import { useState } from 'react'
import {
  createBudgetAllocation,
  softDeleteBudgetAllocation,
  updateBudgetAllocation,
} from '@/data/access/budget'
import type { BudgetAllocationRecord } from '@/data/schema/records'
import { localeOf, useTranslation } from '@/i18n'
import { AppText, Button, MoneyField, Notice, SegmentedControl, Sheet } from '@/ui'
import { rowValueName } from '@/ui/fields/InlineRow'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { amountFaultText, parsePlanned } from '@/ui/fields/typedAmount'
import { Box, Row } from '@/ui/layer'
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
  const { t, language } = useTranslation()
  const [kind, setKind] = useState<AllocationKind>(allocation?.kind ?? 'flexible')
  const [carryOver, setCarryOver] = useState(allocation?.carryOver ?? true)
  const [amount, setAmount] = useState(() =>
    typeof allocation?.plannedAmount === 'number'
      ? formatMinorForInput(allocation.plannedAmount, mainCurrency, localeOf(language))
      : '',
  )
  // Below the amount where that is shown and was to be saved, else a notice of its own.
  const [error, setError] = useState<{ place: 'amount' | 'notice'; text: string }>()
  const planned = kind !== 'discretionary'
  const carried = t(carryOver ? 'common.on' : 'common.off')

  const closeAfter = async (write: Promise<unknown>, place: 'amount' | 'notice') => {
    setError(undefined)
    try {
      await write
      onClose()
    } catch {
      setError({ place, text: t('budget.saveFailed') })
    }
  }

  const write = (plannedAmount: number | null) => {
    const plan = { kind, plannedAmount, carryOver }
    return closeAfter(
      allocation
        ? updateBudgetAllocation(allocation.id, plan)
        : createBudgetAllocation({ budgetPeriodId, categoryId, ...plan }),
      planned ? 'amount' : 'notice',
    )
  }

  const save = () => {
    if (!planned) return write(null)
    const typed = parsePlanned(amount, mainCurrency)
    if (typed.ok) return write(typed.amount)
    setError({ place: 'amount', text: amountFaultText(typed, t) })
  }

  return (
    <Sheet testID="allocation-editor" title={categoryName} onClose={onClose}>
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
              error={error?.place === 'amount' ? error.text : undefined}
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
        {error?.place === 'notice' && (
          <Notice testID="allocation-failed" tone="danger" text={error.text} />
        )}
        <Box gap="$sm">
          <Button testID="allocation-save" onPress={save}>
            {t('form.save')}
          </Button>
          {allocation && (
            <Button
              variant="danger"
              onPress={() => closeAfter(softDeleteBudgetAllocation(allocation.id), 'notice')}
            >
              {t('budget.remove')}
            </Button>
          )}
          <Button variant="tonal" onPress={onClose}>
            {t('common.cancel')}
          </Button>
        </Box>
      </Box>
    </Sheet>
  )
}
