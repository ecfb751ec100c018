import { type ReactNode, useEffect, useRef, useState } from 'react'
import { ScrollView, useWindowDimensions, type View } from 'react-native'
import type { CanISpendResult } from '@/core'
import { categoriesQuery } from '@/data/live/queries'
import { rateOf } from '@/data/money/ratePlans'
import { useAutoRate } from '@/data/rates/useAutoRate'
import type { CategoryRecord } from '@/data/schema/records'
import { useCategories } from '@/data/seeding/useCategories'
import { localeOf, useToday, useTranslation } from '@/i18n'
import { AppText, Button, Field, Money, MoneyField, QueryState, Sheet } from '@/ui'
import { focusForReader } from '@/ui/a11y'
import { CategoryPicker } from '@/ui/CategoryPicker'
import { Box } from '@/ui/layer'
import { sanitizeRateInput } from '@/ui/moneyInput'
import { formatFxRateInput } from '@/ui/rateInput'
import { KEYBOARD_TAPS } from '@/ui/scroll'
import { useWideWeb } from '@/ui/useWideWeb'
import type { ReadyBudgetView } from './budgetView'
import { nextRateText, questionFaultText, resolveQuestionAmount } from './question'
import { useBudget } from './useBudget'
import { VerdictCard, verdictInk } from './VerdictCard'

/** The sheet that answers the app's one question: can this amount be spent now? */
export function CanISpendModal({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation()
  const today = useToday()
  const budget = useBudget(today)
  // Asked for here, so that they load while the budget does.
  const categories = useCategories(() => categoriesQuery.active())
  const ready = budget.status === 'ready'
  return (
    <Sheet
      title={t('budget.canISpend')}
      testID={ready ? 'can-i-spend' : undefined}
      onClose={onClose}
    >
      <Box px="$lg" paddingBottom="$lg" gap="$lg">
        {ready ? (
          <Question
            budget={budget}
            categories={categories.status === 'ready' ? categories.rows : []}
            today={today}
            onClose={onClose}
          />
        ) : (
          <>
            {budget.status === 'blocked' ? (
              <QueryState state={budget.state} />
            ) : (
              <AppText testID="can-i-spend-no-currency">
                {t('state.stuck.awaitingSync.check')}
              </AppText>
            )}
            <CancelButton onPress={onClose} />
          </>
        )}
      </Box>
    </Sheet>
  )
}

/** The form, then its answer as of the moment of asking. */
function Question({
  budget,
  categories,
  today,
  onClose,
}: {
  budget: ReadyBudgetView
  categories: readonly CategoryRecord[]
  today: Date
  onClose: () => void
}) {
  const { t } = useTranslation()
  const questionCurrency = budget.mainCurrency
  const periodCurrency = budget.current.currency

  const [amount, setAmount] = useState('')
  const [categoryId, setCategoryId] = useState<string | null>(null)
  const [rate, setRate] = useRateText(questionCurrency, periodCurrency, today)
  const [error, setError] = useState<string>()
  const [result, setResult] = useState<CanISpendResult | null>(null)

  const check = () => {
    setError(undefined)
    if (categoryId === null) return setError(t('budget.pickCategory'))
    const question = resolveQuestionAmount({
      amountStr: amount,
      questionCurrency,
      periodCurrency,
      rateInput: rate,
    })
    if (!question.ok) return setError(questionFaultText(question, t))
    setResult(budget.canSpend(question.amount, categoryId))
  }

  if (result?.status === 'no-grounds') {
    return (
      <Answer>
        <AppText testID="can-i-spend-no-grounds">{t('budget.noGrounds')}</AppText>
        <CancelButton onPress={() => setResult(null)} />
      </Answer>
    )
  }
  if (result) {
    const { verdict, freeAfter, currency } = result
    return (
      <Answer>
        <VerdictCard
          testID="can-i-spend-verdict"
          verdict={verdict}
          label={t(`budget.verdict.${verdict}`)}
        >
          {freeAfter !== null && (
            <Money
              amount={freeAfter}
              currency={currency}
              size="$moneyL"
              color={verdictInk(verdict)}
            />
          )}
        </VerdictCard>
        <CancelButton onPress={onClose} />
      </Answer>
    )
  }
  return (
    <>
      <MoneyField
        testID="can-i-spend-amount"
        label={t('budget.amount', { currency: questionCurrency })}
        currency={questionCurrency}
        fontSize="$moneyL"
        placeholder="0"
        autoFocus
        value={amount}
        onChangeValue={setAmount}
        onSubmitEditing={check}
        error={error}
      />
      {periodCurrency !== questionCurrency && (
        <Field
          testID="can-i-spend-rate"
          label={t('budget.questionRate', { from: questionCurrency, to: periodCurrency })}
          keyboardType="decimal-pad"
          inputMode="decimal"
          value={rate}
          onChangeText={(text) => setRate(sanitizeRateInput(text))}
          onSubmitEditing={check}
        />
      )}
      <OwnScroll>
        <CategoryPicker
          categories={categories.filter(({ type }) => type === 'expense')}
          value={categoryId}
          onChange={setCategoryId}
        />
      </OwnScroll>
      <Button onPress={check}>{t('budget.check')}</Button>
      <CancelButton onPress={onClose} />
    </>
  )
}

/** On a small screen the categories scroll by themselves, so that the button stays in sight. */
function OwnScroll({ children }: { children: ReactNode }) {
  const { height } = useWindowDimensions()
  if (useWideWeb()) return children
  return (
    <ScrollView {...KEYBOARD_TAPS} nestedScrollEnabled style={{ maxHeight: height * 0.4 }}>
      {children}
    </ScrollView>
  )
}

/** The text of the rate field: today's rate as soon as it is known, until another is typed. */
function useRateText(from: string, to: string, today: Date) {
  const { language } = useTranslation()
  const known = useAutoRate({ from, to, date: today })
  const rate = known && rateOf(known)
  const prefill = rate === null ? '' : formatFxRateInput(rate, localeOf(language))

  const [field, setField] = useState({ text: prefill, prefill })
  if (field.prefill !== prefill) {
    setField({ text: nextRateText(field.text, field.prefill, prefill), prefill })
  }
  return [field.text, (text: string) => setField({ text, prefill })] as const
}

/** Takes the place of the form, and the reader's attention with it. */
function Answer({ children }: { children: ReactNode }) {
  const view = useRef<View>(null)
  useEffect(() => focusForReader(view.current), [])
  return (
    <Box ref={view} tabIndex={-1} outlineStyle="solid" outlineWidth={0} gap="$lg">
      {children}
    </Box>
  )
}

function CancelButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation()
  return (
    <Button variant="tonal" onPress={onPress}>
      {t('common.cancel')}
    </Button>
  )
}
