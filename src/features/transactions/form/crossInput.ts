import type { Locale, RateResolution } from '@/core'
import { type CrossDateRatePlan, rateOf } from '@/data/money/ratePlans'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { formatFxRateInput } from '@/ui/fields/rateInput'
import type { CrossPreview, CrossRecord, CrossTerms } from './crossCharge'
import { type CurrencyPair, samePair } from './currencyPair'
import { basisOfRate } from './rateBasis'

/** What the user has said about the account's side of an amount in another currency. */
export type CrossInput =
  /** Nothing: the automatic rate applies, whatever the currencies. */
  | { by: 'automatic' }
  /** Nothing either, but the edited transaction has a pricing of its own. */
  | { by: 'record'; record: CrossRecord }
  | TypedCross

/** A rate or the account's amount, which hold for these currencies alone. */
export type TypedCross = { by: 'rate' | 'debited'; text: string; pair: CurrencyPair }

/** What was said about other currencies than the current ones; null when nothing was. */
export function putAside(
  input: CrossInput,
  current: CurrencyPair | null,
  locale: Locale,
): TypedCross | null {
  if (!current || input.by === 'automatic') return null
  const said = input.by === 'record' ? recordAmount(input.record, locale) : input
  return said.text.trim() === '' || samePair(said.pair, current) ? null : said
}

const recordAmount = ({ debited, pair }: CrossRecord, locale: Locale): TypedCross => ({
  by: 'debited',
  text: formatMinorForInput(debited, pair.to, locale),
  pair,
})

/** What the account's amount follows from; null while that isn't known. */
export function crossTermsOf(
  input: CrossInput,
  pair: CurrencyPair | null,
  /** The automatic rate of the pair; null while it is being looked up. */
  auto: RateResolution | null,
  datePlan: CrossDateRatePlan,
): CrossTerms | null {
  if (!pair) return null
  if (input.by === 'record') {
    if (!samePair(input.record.pair, pair)) return null
    if (datePlan.kind !== 'auto') return { by: 'record', record: input.record }
  } else if (input.by !== 'automatic' && input.text.trim() !== '') {
    if (!samePair(input.pair, pair)) return null
    return input.by === 'debited'
      ? { by: 'debited', amount: input.text }
      : { by: 'rate', rate: input.text, basis: { kind: 'record' } }
  }
  const rate = auto && rateOf(auto)
  return rate && auto ? { by: 'rate', rate, basis: basisOfRate(auto) } : null
}

/** The texts of the two fields; one of them at most is filled. */
export function crossFields(
  input: CrossInput,
  pair: CurrencyPair,
  terms: CrossTerms | null,
  preview: CrossPreview | null,
  locale: Locale,
): { rate: string; debited: string } {
  const typed = 'text' in input && samePair(input.pair, pair) ? input : null
  if (typed?.by === 'rate') return { rate: typed.text, debited: '' }
  if (typed && typed.text !== '') return { rate: '', debited: typed.text }
  if (terms?.by === 'rate') return { rate: formatFxRateInput(terms.rate, locale), debited: '' }
  // An amount that grows with the typed one shows as the field's placeholder.
  if (terms?.by !== 'record' || preview?.rescaled) return { rate: '', debited: '' }
  return { rate: '', debited: recordAmount(terms.record, locale).text }
}
