import {
  type AmountMinor,
  amountByRate,
  currencyCode,
  isStorableRateString,
  parseRateInputString,
  type RateString,
} from '@/core'
import type { Translate } from '@/i18n'
import { type AmountFault, amountFaultText, parseAmount } from '@/ui/fields/typedAmount'

/** What a question's amount comes to in the currency of the period, or why it can't be said. */
type QuestionAmount = { ok: true; amount: AmountMinor } | ({ ok: false } & QuestionFault)

type QuestionFault = AmountFault | { reason: 'invalid-rate' | 'out-of-range' }

/** Reads the amount and the rate that were typed for a question. */
export function resolveQuestionAmount({
  amountStr,
  questionCurrency,
  periodCurrency,
  rateInput,
}: {
  amountStr: string
  questionCurrency: string
  periodCurrency: string
  rateInput: string
}): QuestionAmount {
  const from = currencyCode(questionCurrency)
  const to = currencyCode(periodCurrency)
  const typed = parseAmount(amountStr, from)
  if (!typed.ok || from === to) return typed

  const rate = parseRateInputString(rateInput)
  if (rate === null || !isStorableRateString(rate)) return { ok: false, reason: 'invalid-rate' }
  const amount = convert(typed.amount, from, to, rate)
  if (amount === null) return { ok: false, reason: 'out-of-range' }
  return amount > 0 ? { ok: true, amount } : { ok: false, reason: 'invalid-rate' }
}

/** What to tell the user whose question can't be asked. */
export function questionFaultText(fault: QuestionFault, t: Translate): string {
  switch (fault.reason) {
    case 'invalid-rate':
      return t('budget.rateInvalid')
    case 'out-of-range':
      return t('budget.amountInvalid')
    default:
      return amountFaultText(fault, t)
  }
}

/** What a saved amount comes to in the currency of the period. */
export function presetAmountInPeriod({
  amount,
  questionCurrency,
  periodCurrency,
  rate,
}: {
  amount: AmountMinor
  questionCurrency: string
  periodCurrency: string
  rate: RateString | null
}): { ok: true; amount: AmountMinor } | { ok: false; reason: 'no-rate' | 'out-of-range' } {
  const from = currencyCode(questionCurrency)
  const to = currencyCode(periodCurrency)
  if (from === to) return { ok: true, amount }
  if (rate === null) return { ok: false, reason: 'no-rate' }
  const converted = convert(amount, from, to, rate)
  return converted === null
    ? { ok: false, reason: 'out-of-range' }
    : { ok: true, amount: converted }
}

/** Null when the result is larger than an amount can be. */
function convert(
  amount: AmountMinor,
  from: string,
  to: string,
  rate: RateString,
): AmountMinor | null {
  try {
    return amountByRate(amount, from, to, rate)
  } catch (error) {
    if (error instanceof RangeError) return null
    throw error
  }
}
