import { type AmountMinor, amountByRate, fxRateToString, type RateString } from '@/core'
import type { AccountRecord } from '../schema/records'
import { sameCurrency } from './mainCurrency'

/** An account's opening balance in the main currency of its time: all three set, or none. */
export type InitialTriple = Pick<
  AccountRecord,
  'initialFxRate' | 'initialBalanceMain' | 'initialMainCurrency'
>

export const NO_INITIAL_TRIPLE: InitialTriple = {
  initialFxRate: null,
  initialBalanceMain: null,
  initialMainCurrency: null,
}

export function initialTriple(
  balance: AmountMinor,
  currency: string,
  mainCurrency: string,
  rate?: RateString | null,
): InitialTriple {
  if (balance === 0) return NO_INITIAL_TRIPLE
  const initialMainCurrency = mainCurrency.toUpperCase()
  if (sameCurrency(currency, initialMainCurrency)) {
    return { initialFxRate: fxRateToString(1), initialBalanceMain: balance, initialMainCurrency }
  }
  if (!rate) return NO_INITIAL_TRIPLE
  return {
    initialFxRate: rate,
    initialBalanceMain: amountByRate(balance, currency, initialMainCurrency, rate),
    initialMainCurrency,
  }
}
