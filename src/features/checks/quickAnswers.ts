import { type AmountMinor, formatMoney, formatMoneyParts, type SpendVerdict } from '@/core'
import type { Budget, BudgetAnswer } from '@/data/budget/budget'
import type { RateOf } from '@/data/rates/useCurrentRates'
import type { CategoryRecord, QuickQueryRecord } from '@/data/schema/records'
import type { DateLocale, Translate } from '@/i18n'
import { presetAmountInPeriod } from '../question/question'

/** What the budget says to a saved check, or why it says nothing. */
export type QuickAnswer =
  | {
      status: 'answered'
      verdict: SpendVerdict
      /** The money left after the purchase; null without a total limit. */
      freeAfter: AmountMinor | null
      currency: string
      /** Expenses of the month that the answer leaves out. */
      otherMain: number
    }
  | UnansweredCheck

type UnansweredCheck =
  | { status: 'currency-mismatch'; presetCurrency: string; mainCurrency: string }
  | { status: 'category-missing' }
  | { status: 'no-rate'; presetCurrency: string; periodCurrency: string }
  | { status: 'no-grounds' }
  | { status: 'not-computed' }

/** A saved check with what a screen shows of it. */
export type QuickQueryItem = {
  query: QuickQueryRecord
  /** Null without a category, and when that category is gone. */
  categoryName: string | null
  categoryIcon: string | null
  answer: QuickAnswer
}

/** Answers all saved checks, in their order. There may be no budget that could be read. */
export function answerQuickQueries(
  queries: readonly QuickQueryRecord[],
  categories: readonly CategoryRecord[],
  budget: Budget | null,
  rateOf: RateOf,
): QuickQueryItem[] {
  const byId = new Map(categories.map((category) => [category.id, category]))
  return queries.map((query) => {
    const category = query.categoryId === null ? undefined : byId.get(query.categoryId)
    const categoryName = category?.name ?? null
    return {
      query,
      categoryName,
      categoryIcon: category?.icon ?? null,
      answer: quickAnswerFor(query, budget, categoryName, rateOf),
    }
  })
}

export function quickAnswerFor(
  query: QuickQueryRecord,
  budget: Budget | null,
  categoryName: string | null,
  rateOf: RateOf,
): QuickAnswer {
  if (!budget) return { status: 'not-computed' }
  const { mainCurrency } = budget
  const presetCurrency = query.currency
  if (presetCurrency !== mainCurrency) {
    return { status: 'currency-mismatch', presetCurrency, mainCurrency }
  }
  if (query.categoryId !== null && categoryName === null) return { status: 'category-missing' }

  const periodCurrency = budget.current.currency
  const converted = presetAmountInPeriod({
    amount: query.amount,
    questionCurrency: presetCurrency,
    periodCurrency,
    rate: rateOf(presetCurrency, periodCurrency),
  })
  if (converted.ok) return shortAnswer(budget.canSpend(converted.amount, query.categoryId ?? ''))
  return converted.reason === 'no-rate'
    ? { status: 'no-rate', presetCurrency, periodCurrency }
    : { status: 'not-computed' }
}

function shortAnswer(result: BudgetAnswer): QuickAnswer {
  if (result.status === 'no-grounds') return { status: 'no-grounds' }
  const { status, verdict, freeAfter, currency, otherMain } = result
  return { status, verdict, freeAfter, currency, otherMain }
}

/** What a check is called: by its own label, else by its category. */
export const quickTitle = ({ query, categoryName }: QuickQueryItem, t: Translate): string =>
  query.label || categoryName || t('quick.categoryAny')

/** How many characters the longer number of a check has: what it costs, or what would be left. */
export function longestNumber({ query, answer }: QuickQueryItem, locale: DateLocale): number {
  const length = (amount: AmountMinor, currency: string) =>
    formatMoneyParts(amount, currency, { locale }).number.length
  const cost = length(query.amount, query.currency)
  if (answer.status !== 'answered' || answer.freeAfter === null) return cost
  return Math.max(cost, length(answer.freeAfter, answer.currency))
}

/** Why a check has no answer. */
export function quickReason(answer: UnansweredCheck, t: Translate): string {
  switch (answer.status) {
    case 'currency-mismatch':
      return t('quick.currencyMismatch', {
        preset: answer.presetCurrency,
        main: answer.mainCurrency,
      })
    case 'category-missing':
      return t('quick.categoryMissing')
    case 'no-rate':
      return t('quick.noRate', { from: answer.presetCurrency, to: answer.periodCurrency })
    case 'no-grounds':
      return t('budget.noGrounds')
    case 'not-computed':
      return t('state.notComputed')
  }
}

/** What a screen reader says of a check and its answer. */
export function quickCardLabel({
  title,
  category,
  amount,
  currency,
  locale,
  answer,
}: {
  title: string
  category: string | null
  amount: AmountMinor
  currency: string
  locale: DateLocale
  answer:
    | { reason: string }
    | { verdict: string; freeAfter: AmountMinor | null; freeAfterCurrency?: string }
}): string {
  const money = (minor: AmountMinor, code: string) => formatMoney(minor, code, { locale })
  const head = [title, category, money(amount, currency)].filter(Boolean).join(', ')
  if ('reason' in answer) return `${head}. ${answer.reason}`
  const { verdict, freeAfter, freeAfterCurrency = currency } = answer
  const left = freeAfter === null ? '' : ` ${money(freeAfter, freeAfterCurrency)}`
  return `${head}. ${verdict}${left}`
}
