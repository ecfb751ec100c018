import type { Locale, RateResolution, RateString } from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import { rateOf } from '@/data/money/ratePlans'
import type { Translate } from '@/i18n'
import { formatFxRateInput, formatRate } from '@/ui/fields/rateInput'
import { putAside, type TypedCross } from './crossInput'
import { type CurrencyPair, pairText, samePair } from './currencyPair'
import type { Entry, Sides } from './entry'
import type { Panel } from './steps'

/*
 * What was typed for one currency is never quietly used for another. Where it no longer fits, the
 * user says what to do with it before the transaction can be saved.
 */

export type AmountAsk =
  /** The rate or the account's amount; `history` is the automatic rate of the new pair. */
  | { kind: 'cross'; said: TypedCross; to: CurrencyPair; history: RateString | null }
  /** The amount of a transfer, which must be in its account's currency. */
  | { kind: 'amount'; amount: string; from: string; to: string }
  /** The rate of a transfer. */
  | { kind: 'rate'; rate: string; from: CurrencyPair; to: CurrencyPair }

/** The questions that are open, in the order in which they show. */
export function openAsks(
  entry: Entry,
  { account, cross, transfer }: Sides,
  autoCross: RateResolution | null,
  locale: Locale,
): AmountAsk[] {
  const asks: AmountAsk[] = []
  const said = putAside(entry.cross, cross, locale)
  if (said && cross) {
    asks.push({ kind: 'cross', said, to: cross, history: autoCross && rateOf(autoCross) })
  }
  if (entry.type !== 'transfer') return asks

  const amount = entry.amount.trim()
  const { amountCurrency } = entry
  if (amount && amountCurrency && account && !sameCurrency(amountCurrency, account.currency)) {
    const [from, to] = [amountCurrency.toUpperCase(), account.currency.toUpperCase()]
    asks.push({ kind: 'amount', amount, from, to })
  }
  const rate = entry.transferRate.trim()
  const { transferPair } = entry
  if (rate && transfer && transferPair && !samePair(transferPair, transfer)) {
    asks.push({ kind: 'rate', rate, from: transferPair, to: transfer })
  }
  return asks
}

/** What an answer changes, and the panel in which the user goes on. */
export function answerAmountAsk(
  ask: AmountAsk,
  answer: 'keep' | 'reenter',
  locale: Locale,
): { patch: Partial<Entry>; panel: Panel | null } {
  const again = answer === 'reenter'
  switch (ask.kind) {
    case 'cross':
      // Without anything to keep, the question stays until something is typed for the new pair.
      if (again || ask.history === null) return { patch: {}, panel: 'cross' }
      return {
        patch: {
          cross: { by: 'rate', text: formatFxRateInput(ask.history, locale), pair: ask.to },
        },
        panel: null,
      }
    case 'amount':
      return {
        patch: { amountCurrency: ask.to, ...(again && { amount: '' }) },
        panel: again ? 'amount' : null,
      }
    case 'rate':
      return {
        patch: { transferPair: ask.to, ...(again && { transferRate: '' }) },
        panel: again ? 'transferRate' : null,
      }
  }
}

/** The question's words, and those of its buttons; some leave nothing to keep. */
export function askText(
  ask: AmountAsk,
  t: Translate,
  locale: Locale,
): { text: string; keep: string | null; reenter: string } {
  switch (ask.kind) {
    case 'cross': {
      const { said, to, history } = ask
      const pairs = { from: pairText(said.pair), to: pairText(to) }
      return {
        text:
          said.by === 'debited'
            ? t('form.currencyAskCrossDebited', {
                ...pairs,
                amount: said.text.trim(),
                currency: said.pair.to,
              })
            : t('form.currencyAskCrossRate', { ...pairs, rate: said.text.trim() }),
        keep: history && t('form.currencyAskCrossHistory', { rate: formatRate(history, locale) }),
        reenter: t('form.currencyAskCrossEnter'),
      }
    }
    case 'amount': {
      const { amount, from, to } = ask
      return {
        text: t('form.currencyAskAmount', { amount, from, to }),
        keep: t('form.currencyAskKeepAmount', { amount, currency: to }),
        reenter: t('form.currencyAskReenterAmount'),
      }
    }
    case 'rate': {
      const { rate, from, to } = ask
      return {
        text: t('form.currencyAskRate', { rate, from: pairText(from), to: pairText(to) }),
        keep: t('form.currencyAskKeepRate', { rate }),
        reenter: t('form.currencyAskReenterRate'),
      }
    }
  }
}
