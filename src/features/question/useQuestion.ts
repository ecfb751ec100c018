import { useRef, useState } from 'react'
import type { ScrollView } from 'react-native'
import type { Budget, BudgetAnswer } from '@/data/budget/budget'
import { useTranslation } from '@/i18n'
import { useRateText } from '@/ui/fields/useRateText'
import { questionFaultText, resolveQuestionAmount } from './question'

export type Question = ReturnType<typeof useQuestion>

/** What is typed and picked to ask with, and the answer as of the moment of asking. */
export function useQuestion(budget: Budget | null, today: Date) {
  const { t } = useTranslation()
  const [amount, setAmount] = useState('')
  const [categoryId, setCategoryId] = useState<string | null>(null)
  const rate = useRateText(budget?.mainCurrency, budget?.current.currency, today)
  const [error, setError] = useState<string>()
  const [result, setResult] = useState<BudgetAnswer | null>(null)
  const form = useRef<ScrollView>(null)

  /** What was found wrong may be so no longer after a change. */
  const changing =
    <Value>(change: (value: Value) => void) =>
    (value: Value) => {
      change(value)
      setError(undefined)
    }

  // The message stands at the top, the button below a list of any length.
  function refuse(message: string) {
    setError(message)
    form.current?.scrollTo({ y: 0 })
  }

  function check() {
    if (!budget) return
    setError(undefined)
    if (categoryId === null) return refuse(t('budget.pickCategory'))
    const question = resolveQuestionAmount({
      amountStr: amount,
      questionCurrency: budget.mainCurrency,
      periodCurrency: budget.current.currency,
      rateInput: rate.text,
    })
    if (!question.ok) return refuse(questionFaultText(question, t))
    setResult(budget.canSpend(question.amount, categoryId))
  }

  return {
    form,
    amount,
    setAmount: changing(setAmount),
    categoryId,
    setCategoryId: changing(setCategoryId),
    rate: rate.text,
    setRate: changing(rate.type),
    error,
    result,
    check,
    /** Back to the question as it was asked. */
    reopen: () => setResult(null),
  }
}
