import { type AmountMinor, parseMoneyInput } from '@/core'
import type { Translate } from '@/i18n'
import { moneyFractionError } from './moneyInput'

/** What an amount field holds, or what is wrong with it. */
type TypedAmount<Amount = AmountMinor> =
  { ok: true; amount: Amount } | ({ ok: false } & AmountFault)

export type AmountFault = { reason: 'fraction'; maxFraction: number } | { reason: 'invalid-amount' }

/** Reads an amount to be spent, which is more than nothing. */
export const parseAmount = (text: string, currency: string): TypedAmount => read(text, currency, 1)

/** Reads a planned amount; 0 is one. */
export const parsePlanned = (text: string, currency: string): TypedAmount => read(text, currency, 0)

/** Reads the limit of a period; an empty text stands for none. */
export const parseLimit = (text: string, currency: string): TypedAmount<AmountMinor | null> =>
  text.trim() === '' ? { ok: true, amount: null } : parsePlanned(text, currency)

/** Reads what an account holds, which may be less than nothing; an empty text stands for 0. */
export const parseBalance = (text: string, currency: string): TypedAmount =>
  text.trim() === '' ? { ok: true, amount: 0 } : read(text, currency, Number.NEGATIVE_INFINITY)

function read(text: string, currency: string, least: AmountMinor): TypedAmount {
  const typed = parseMoneyInput(text, currency)
  if (typed.ok && typed.minor >= least) return { ok: true, amount: typed.minor }
  if (!typed.ok && typed.reason === 'fraction') {
    return { ok: false, reason: 'fraction', maxFraction: typed.maxFraction }
  }
  return { ok: false, reason: 'invalid-amount' }
}

/** What to say below the field. */
export function amountFaultText(fault: AmountFault, t: Translate): string {
  if (fault.reason === 'invalid-amount') return t('budget.amountInvalid')
  const { key, params } = moneyFractionError(fault.maxFraction)
  return t(key, params)
}
