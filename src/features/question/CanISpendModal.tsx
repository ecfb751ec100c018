import { useEffect, useRef } from 'react'
import type { View } from 'react-native'
import type { Budget, BudgetAnswer } from '@/data/budget/budget'
import { useBudget } from '@/data/budget/useBudget'
import type { CategoryRecord } from '@/data/schema/records'
import { useCategories } from '@/data/seeding/useCategories'
import { useToday, useTranslation } from '@/i18n'
import { AppText, Button, Money, MoneyField, QueryState, Sheet } from '@/ui'
import { focusForReader } from '@/ui/a11y/a11y'
import { CategoryPicker } from '@/ui/choices/CategoryPicker'
import { Buttons } from '@/ui/controls/Buttons'
import { RateField } from '@/ui/fields/RateField'
import { Box } from '@/ui/layer'
import { OtherMainNote } from '@/ui/states/OtherMainNote'
import { type Question, useQuestion } from './useQuestion'
import { VerdictCard, verdictInk } from './VerdictCard'

/** The sheet that answers the app's one question: can this amount be spent now? */
export function CanISpendModal({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation()
  const today = useToday()
  const budget = useBudget()
  // Asked for here, so that they load while the budget does.
  const categories = useCategories()
  const ready = budget.status === 'ready' ? budget.value : null
  const question = useQuestion(ready, today)
  const { result } = question
  return (
    <Sheet
      title={t('budget.canISpend')}
      testID={ready ? 'can-i-spend' : undefined}
      onClose={onClose}
      footer={
        <Buttons>
          {ready && !result && <Button onPress={question.check}>{t('budget.check')}</Button>}
          <Button
            variant="tonal"
            onPress={result?.status === 'no-grounds' ? question.reopen : onClose}
          >
            {t('common.cancel')}
          </Button>
        </Buttons>
      }
    >
      <Box px="$lg" paddingBottom="$lg" gap="$lg">
        {budget.status === 'no-currency' ? (
          <AppText testID="can-i-spend-no-currency">{t('state.stuck.awaitingSync.check')}</AppText>
        ) : (
          budget.status !== 'ready' && <QueryState state={budget} />
        )}
        {ready && result && <Answer result={result} />}
        {ready && !result && (
          <Form
            question={question}
            budget={ready}
            categories={categories.status === 'ready' ? categories.value : []}
          />
        )}
      </Box>
    </Sheet>
  )
}

function Form({
  question,
  budget,
  categories,
}: {
  question: Question
  budget: Budget
  categories: readonly CategoryRecord[]
}) {
  const { t } = useTranslation()
  const questionCurrency = budget.mainCurrency
  const periodCurrency = budget.current.currency
  return (
    <>
      <MoneyField
        testID="can-i-spend-amount"
        label={t('budget.amount', { currency: questionCurrency })}
        currency={questionCurrency}
        fontSize="$moneyL"
        placeholder="0"
        autoFocus
        value={question.amount}
        onChangeValue={question.setAmount}
        onSubmitEditing={question.check}
        error={question.error}
      />
      {periodCurrency !== questionCurrency && (
        <RateField
          testID="can-i-spend-rate"
          label={t('budget.questionRate', { from: questionCurrency, to: periodCurrency })}
          value={question.rate}
          onChangeText={question.setRate}
          onSubmitEditing={question.check}
        />
      )}
      <CategoryPicker
        categories={categories.filter(({ type }) => type === 'expense')}
        value={question.categoryId}
        onChange={question.setCategoryId}
      />
    </>
  )
}

/** Takes the place of the form, and the reader's attention with it. */
function Answer({ result }: { result: BudgetAnswer }) {
  const { t } = useTranslation()
  const view = useRef<View>(null)
  useEffect(() => focusForReader(view), [])
  return (
    <Box ref={view} accessible tabIndex={-1} outlineStyle="solid" outlineWidth={0} gap="$md">
      {result.status === 'no-grounds' ? (
        <AppText testID="can-i-spend-no-grounds">{t('budget.noGrounds')}</AppText>
      ) : (
        <>
          <VerdictCard
            testID="can-i-spend-verdict"
            verdict={result.verdict}
            label={t(`budget.verdict.${result.verdict}`)}
          >
            {result.freeAfter !== null && (
              <Money
                amount={result.freeAfter}
                currency={result.currency}
                size="$moneyL"
                fit
                color={verdictInk(result.verdict)}
              />
            )}
          </VerdictCard>
          <OtherMainNote count={result.otherMain} currency={result.currency} />
        </>
      )}
    </Box>
  )
}
