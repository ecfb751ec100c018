import { useState } from 'react'
import { needsFxRate } from '@/data/money/rateInputs'
import { rateOf } from '@/data/money/ratePlans'
import { useAutoRate } from '@/data/rates/useAutoRate'
import { useTranslation } from '@/i18n'
import { formatFxRateInput } from './rateInput'

/** What the user has made of a suggested rate. */
type TypedRate = { pair: string; text: string; suggested: string }

/**
 * The text of a rate field: the user's own for as long as the pair stays, else the suggestion. A
 * suggestion that was left alone, or wiped out, gives way to a new one.
 */
export function rateText(typed: TypedRate | null, pair: string, suggested: string): string {
  if (typed?.pair !== pair) return suggested
  const isOwn = typed.text.trim() !== '' && typed.text !== typed.suggested
  return isOwn || typed.suggested === suggested ? typed.text : suggested
}

/** A rate field that starts with a suggestion; `pair` names the currencies. */
export function useSuggestedRate(pair: string, suggested: string) {
  const [typed, setTyped] = useState<TypedRate | null>(null)
  // Back at the pair, the user starts from the suggestion again.
  if (typed && typed.pair !== pair) setTyped(null)
  return {
    text: rateText(typed, pair, suggested),
    type: (text: string) => setTyped({ pair, text, suggested }),
  }
}

/** One that suggests the rate of a day; it has no pair between equal currencies. */
export function useRateText(
  from: string | null | undefined,
  to: string | null | undefined,
  date: Date,
) {
  const { locale } = useTranslation()
  const pair = from && to && needsFxRate(from, to) ? { from, to } : null
  const rate = useAutoRate({ ...pair, date })
  const suggested = pair && rate ? formatFxRateInput(rateOf(rate) ?? '', locale) : ''
  return { pair, ...useSuggestedRate(pair ? `${pair.from}>${pair.to}` : '', suggested) }
}
