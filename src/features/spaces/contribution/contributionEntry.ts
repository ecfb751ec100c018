import type { ContributionInput } from '@/data/contributions/pairs'
import { rateRefusalText, resolveFxRate, resolveTransfer } from '@/data/money/rateInputs'
import type { AccountRecord } from '@/data/schema/records'
import type { Translate } from '@/i18n'
import { amountFaultText, parseAmount } from '@/ui/fields/typedAmount'

/** What the form holds; amounts and rates are texts as typed. */
export type ContributionEntry = {
  from: AccountRecord | undefined
  to: AccountRecord | undefined
  amount: string
  transferRate: string
  fromRate: string
  toRate: string
  date: Date
  note: string
}

/** The user's own main currency, if there is one, and the space's. */
type MainCurrencies = { personal: string | null; space: string }

/** Where the form says what is wrong: at a field, or at its end. */
export type ContributionPlace =
  'from' | 'to' | 'amount' | 'transferRate' | 'fromRate' | 'toRate' | 'end'

type Refusal = { ok: false; place: ContributionPlace; text: string }

/** What an entry is saved as, or the first thing that is wrong with it. */
export function checkContribution(
  entry: ContributionEntry,
  main: MainCurrencies,
  t: Translate,
): { ok: true; input: ContributionInput } | Refusal {
  const { from, to } = entry
  if (!from) return refused('from', t('form.accountRequired'))
  if (!to) return refused('to', t('form.accountRequired'))
  const paid = parseAmount(entry.amount, from.currency)
  if (!paid.ok) return refused('amount', amountFaultText(paid, t))

  const transfer = resolveTransfer({
    amount: paid.amount,
    sourceCurrency: from.currency,
    destinationCurrency: to.currency,
    rateInput: entry.transferRate,
  })
  if (!transfer.ok) {
    const fault = rateRefusalText(transfer.reason, to.currency, 'form.transferRateInvalid', t)
    return refused('transferRate', fault)
  }

  // No field could show what is wrong: the user has no main currency to give a rate for.
  if (main.personal === null) return refused('end', t('form.saveFailed'))
  const fromRate = resolveFxRate({
    txCurrency: from.currency,
    mainCurrency: main.personal,
    fxRateInput: entry.fromRate,
    amount: paid.amount,
  })
  if (!fromRate.ok) {
    return refused(
      'fromRate',
      rateRefusalText(fromRate.reason, main.personal, 'form.fxRateInvalid', t),
    )
  }
  const toRate = resolveFxRate({
    txCurrency: to.currency,
    mainCurrency: main.space,
    fxRateInput: entry.toRate,
    amount: transfer.transferAmount,
  })
  if (!toRate.ok) {
    return refused('toRate', rateRefusalText(toRate.reason, main.space, 'form.fxRateInvalid', t))
  }

  return {
    ok: true,
    input: {
      from: {
        accountId: from.id,
        amount: paid.amount,
        fxRate: fromRate.fxRate,
        pricedIn: main.personal,
      },
      to: {
        accountId: to.id,
        amount: transfer.transferAmount,
        fxRate: toRate.fxRate,
        pricedIn: main.space,
      },
      date: entry.date,
      note: entry.note.trim() || null,
    },
  }
}

const refused = (place: Refusal['place'], text: string): Refusal => ({ ok: false, place, text })
