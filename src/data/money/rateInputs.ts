import {
  type AmountMinor,
  amountByRate,
  isStorableRateString,
  mainAmountRoundsToZero,
  parseRateInputString,
  type RateString,
} from '@/core'
import type { Translate } from '@/i18n'
import { sameCurrency } from './mainCurrency'

/** Whether an entry needs a rate into the main currency. */
export const needsFxRate = (currency?: string | null, mainCurrency?: string | null): boolean =>
  Boolean(currency && mainCurrency && !sameCurrency(currency, mainCurrency))

export type FxRateRefusal = 'no-main-currency' | 'invalid-rate' | 'rate-rounds-to-zero'

type Refused<Reason extends FxRateRefusal = FxRateRefusal> = { ok: false; reason: Reason }

/** A rate as typed, or, when `verbatim`, a rate text that must be stored as it is. */
function storableRate(input: string, verbatim = false): RateString | null {
  const rate = verbatim ? input.trim() : parseRateInputString(input)
  return rate !== null && isStorableRateString(rate) ? rate : null
}

type FxRateInput = {
  txCurrency: string
  mainCurrency: string | null
  fxRateInput: string
  amount: AmountMinor
  verbatim?: boolean
}

/** The rate into the main currency that a write may store. */
export function resolveFxRate(input: FxRateInput): { ok: true; fxRate: RateString } | Refused {
  const { txCurrency, mainCurrency, fxRateInput, amount, verbatim } = input
  if (!mainCurrency) return refused('no-main-currency')
  if (sameCurrency(txCurrency, mainCurrency)) return { ok: true, fxRate: '1' }
  const fxRate = storableRate(fxRateInput, verbatim)
  if (fxRate === null) return refused('invalid-rate')
  try {
    return mainAmountRoundsToZero(amount, txCurrency, mainCurrency, fxRate)
      ? refused('rate-rounds-to-zero')
      : { ok: true, fxRate }
  } catch {
    // Beyond what an amount can hold.
    return refused('invalid-rate')
  }
}

type TransferInput = {
  amount: AmountMinor
  sourceCurrency: string
  destinationCurrency: string
  rateInput: string
  verbatim?: boolean
  /** The saved transfer, while an edit leaves its rate, currencies and accounts alone. */
  stored?: { amount: AmountMinor; transferAmount: AmountMinor } | undefined
}

/** What the destination account of a transfer receives. */
export type Credit =
  | { ok: true; transferAmount: AmountMinor; transferFxRate: RateString }
  | Refused<'invalid-rate' | 'rate-rounds-to-zero'>

export function resolveTransfer(input: TransferInput): Credit {
  const { amount, sourceCurrency, destinationCurrency, rateInput, verbatim, stored } = input
  if (sameCurrency(sourceCurrency, destinationCurrency)) {
    return { ok: true, transferAmount: amount, transferFxRate: '1' }
  }
  const transferFxRate = storableRate(rateInput, verbatim)
  if (transferFxRate === null) return refused('invalid-rate')
  // What arrived may have differed a little from the rate.
  if (stored?.amount === amount) {
    return { ok: true, transferAmount: stored.transferAmount, transferFxRate }
  }
  try {
    const transferAmount = amountByRate(amount, sourceCurrency, destinationCurrency, transferFxRate)
    if (transferAmount <= 0) return refused(amount === 0 ? 'invalid-rate' : 'rate-rounds-to-zero')
    return { ok: true, transferAmount, transferFxRate }
  } catch {
    // Beyond what an amount can hold.
    return refused('invalid-rate')
  }
}

/** What to say of a refused rate; `currency` is the one in which the amount vanished. */
export const rateRefusalText = (
  reason: FxRateRefusal,
  currency: string | null,
  fallback: 'form.fxRateInvalid' | 'form.transferRateInvalid',
  t: Translate,
): string =>
  reason === 'rate-rounds-to-zero' && currency
    ? t('form.rateRoundsToZero', { currency })
    : t(fallback)

const refused = <Reason extends FxRateRefusal>(reason: Reason): Refused<Reason> => ({
  ok: false,
  reason,
})
