import { useState } from 'react'
import type { Budget, BudgetAnswer } from '@/data/budget/budget'
import { useTranslation } from '@/i18n'
import { useRateText } from '@/ui/fields/useRateText'
import { useRefusal } from '@/ui/fields/useRefusal'
import { questionFaultText, resolveQuestionAmount } from './question'

export type Question = ReturnType<typeof useQuestion>

/** What is typed and picked to ask with, and the answer as of the moment of asking. */
export function useQuestion(budget: Budget | null, today: Date) {
  const { t } = useTranslation()
  const [amount, setAmount] = useState('')
  const [categoryId, setCategoryId] = useState<string | null>(null)
  const rate = useRateText(budget?.mainCurrency, budget?.current.currency, today)
  const { refusal, refuse, forget } = useRefusal<string>()
  const [result, setResult] = useState<BudgetAnswer | null>(null)

  const changing =
    <Value>(change: (value: Value) => void) =>
    (value: Value) => {
      change(value)
      forget()
    }

  function check() {
    if (!budget) return
    if (categoryId === null) return refuse(t('budget.pickCategory'))
    const question = resolveQuestionAmount({
      amountStr: amount,
      questionCurrency: budget.mainCurrency,
      periodCurrency: budget.current.currency,
      rateInput: rate.text,
    })
    if (!question.ok) return refuse(questionFaultText(question, t))
    forget()
    setResult(budget.canSpend(question.amount, categoryId))
  }

  return {
    amount,
    setAmount: changing(setAmount),
    categoryId,
    setCategoryId: changing(setCategoryId),
    rate: rate.text,
    setRate: changing(rate.type),
    error: refusal ?? undefined,
    result,
    check,
    /** Back to the question as it was asked. */
    reopen: () => setResult(null),
  }
}
