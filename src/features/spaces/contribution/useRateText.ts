import { useState } from 'react'
import { needsFxRate } from '@/data/money/rateInputs'
import { rateOf } from '@/data/money/ratePlans'
import { useAutoRate } from '@/data/rates/useAutoRate'
import { useTranslation } from '@/i18n'
import { sanitizeRateInput } from '@/ui/fields/moneyInput'
import { formatFxRateInput } from '@/ui/fields/rateInput'

/** What the user has made of a suggested rate. */
export type TypedRate = { pair: string; text: string; suggested: string }

/**
 * The text of a rate field: the user's own for as long as the pair stays, else the suggestion. A
 * suggestion that was left alone, or wiped out, gives way to a new one.
 */
export function rateText(typed: TypedRate | null, pair: string, suggested: string): string {
  if (typed?.pair !== pair) return suggested
  const isOwn = typed.text !== '' && typed.text !== typed.suggested
  return isOwn || typed.suggested === suggested ? typed.text : suggested
}

/** A rate that the form fills in by itself; null between equal currencies. */
export function useRateText(from: string | undefined, to: string | null | undefined, date: Date) {
  const { locale } = useTranslation()
  const pair = from && to && needsFxRate(from, to) ? { from, to } : null
  const rate = useAutoRate({ ...pair, date })
  const suggested = pair && rate ? formatFxRateInput(rateOf(rate) ?? '', locale) : ''
  const key = pair ? `${pair.from}>${pair.to}` : ''

  const [typed, setTyped] = useState<TypedRate | null>(null)
  // Back at the pair, the user starts from the suggestion again.
  if (typed && typed.pair !== key) setTyped(null)
  return {
    pair,
    text: rateText(typed, key, suggested),
    change: (text: string) => setTyped({ pair: key, text: sanitizeRateInput(text), suggested }),
  }
}
