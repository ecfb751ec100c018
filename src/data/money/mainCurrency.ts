import { isKnownCurrency } from '@/core'

/** What a scope's stored main currency says. */
type MainCurrencyState =
  | { status: 'missing' }
  | { status: 'ok'; code: string }
  /** Written by a newer version, which knows more currencies. */
  | { status: 'unrecognized'; raw: string }

export function mainCurrencyState(stored?: string | null): MainCurrencyState {
  if (!stored) return { status: 'missing' }
  if (!isKnownCurrency(stored)) return { status: 'unrecognized', raw: stored }
  return { status: 'ok', code: stored.toUpperCase() }
}

/** The main currency that amounts can be stated in; null when there is none. */
export function mainCurrencyOf(stored?: string | null): string | null {
  const state = mainCurrencyState(stored)
  return state.status === 'ok' ? state.code : null
}

/** Codes are stored in whatever case they came. */
export const sameCurrency = (a: string, b: string): boolean => a.toUpperCase() === b.toUpperCase()
