import { sameCurrency } from '@/data/money/mainCurrency'

/** Two different currencies, the source first. */
export type CurrencyPair = { readonly from: string; readonly to: string }

/** The pair that a rate is needed for; null within one currency or while one is unknown. */
export const pairOf = (from?: string | null, to?: string | null): CurrencyPair | null =>
  from && to && !sameCurrency(from, to) ? { from: from.toUpperCase(), to: to.toUpperCase() } : null

export const samePair = (a: CurrencyPair | null, b: CurrencyPair | null): boolean =>
  a?.from === b?.from && a?.to === b?.to

export const pairText = ({ from, to }: CurrencyPair): string => `${from} → ${to}`
