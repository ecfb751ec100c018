import {
  type AmountMinor,
  type Locale,
  parseMoneyInput,
  type TransactionOriginal,
  transactionOriginalOf,
} from '@/core'
import { AlreadyRecordedError } from '@/data/access/errors'
import { confirmRecurringOccurrence, createTransactionWithRecurring } from '@/data/access/recurring'
import {
  createTransaction,
  type NewTransaction,
  type TransactionPatch,
  updateTransaction,
} from '@/data/access/transactions'
import { rateRefusalText, resolveFxRate, resolveTransfer } from '@/data/money/rateInputs'
import { buildRecurringAfter } from '@/data/recurring/presets'
import type { Scope } from '@/data/scope/scope'
import { appNow, type Translate } from '@/i18n'
import { moveTransactionScope } from '@/sync'
import { moneyFractionError } from '@/ui/fields/moneyInput'
import { resolveCross } from './crossCharge'
import type { Entry, Subject } from './entry'
import { rateOfPlan } from './rateBasis'
import { type Reading, storedTransferRate } from './reading'

/** The rows that say what is wrong with them; all else is said above the save button. */
export type Place = 'amount' | 'cross' | 'account' | 'toAccount' | 'transferRate' | 'form'

export type Refusal = { ok: false; place: Place; text: string }

export type Checked = {
  ok: true
  input: NewTransaction
  /** The data layer scales the saved account amount itself. */
  rescaled: boolean
}

/** What an entry is saved as, or the first thing that is wrong with it. */
export function checkEntry(
  reading: Reading,
  subject: Subject,
  locale: Locale,
  t: Translate,
): Checked | Refusal {
  const { entry, account, currency, pricedIn, mainPlan } = reading
  const { type } = entry
  if (subject.kind === 'edit' && type !== subject.row.type) {
    return refused('form', t('space.txMoveSameType'))
  }
  if (reading.asks.length > 0) return refused('form', t('form.currencyAskPending'))
  if (!account || !currency) return refused('account', t('form.accountRequired'))

  const typed = parseMoneyInput(entry.amount, currency)
  if (!typed.ok && typed.reason === 'fraction') {
    const { key, params } = moneyFractionError(typed.maxFraction)
    return refused('amount', t(key, params))
  }
  if (!typed.ok || typed.minor <= 0) return refused('amount', t('form.amountInvalid'))

  const charge = chargeOf(reading, typed.minor, t)
  if (!charge.ok) return charge
  const { amount, original, rescaled } = charge

  if (reading.noticeOpen) return refused('form', t('fx.notice.unanswered'))
  const rate = rateOfPlan(mainPlan)
  if (rate === null) return refused('form', t('fx.noRate.blocked'))
  const priced = resolveFxRate({
    txCurrency: account.currency,
    mainCurrency: pricedIn,
    fxRateInput: rate,
    amount,
    verbatim: mainPlan.kind === 'record',
  })
  if (!priced.ok) {
    return refused('form', rateRefusalText(priced.reason, pricedIn, 'form.fxRateInvalid', t))
  }

  const transfer =
    type === 'transfer' ? transferOf(reading, subject, amount, locale, t) : NO_TRANSFER
  if (!transfer.ok) return transfer
  return {
    ok: true,
    rescaled,
    input: {
      type,
      amount,
      currency: account.currency,
      fxRate: priced.fxRate,
      accountId: account.id,
      ...transfer.fields,
      categoryId: reading.category?.id ?? null,
      date: entry.date,
      note: entry.note.trim() || null,
      original,
      pricedIn,
    },
  }
}

type Charge = { amount: AmountMinor; original: TransactionOriginal | null; rescaled: boolean }

/** What the account is charged for a typed amount. */
function chargeOf(
  { cross, crossTerms }: Reading,
  typed: AmountMinor,
  t: Translate,
): ({ ok: true } & Charge) | Refusal {
  if (!cross) return { ok: true, amount: typed, original: null, rescaled: false }
  const charge = resolveCross(typed, cross, crossTerms)
  if (charge.ok) return { ...charge, amount: charge.debited }
  switch (charge.reason) {
    case 'too_small':
      return refused('cross', t('form.cross.tooSmall', { to: cross.to }))
    case 'bad_debited':
      return refused('cross', t('form.amountInvalid'))
    case 'bad_rate':
      return refused('cross', t('form.fxRateInvalid'))
  }
}

type TransferFields = Pick<
  NewTransaction,
  'transferAccountId' | 'transferAmount' | 'transferFxRate'
>

const NO_TRANSFER = {
  ok: true,
  fields: { transferAccountId: null, transferAmount: null, transferFxRate: null },
} as const

/** What the destination of a transfer is credited. */
function transferOf(
  { account, destination, entry }: Reading,
  subject: Subject,
  amount: AmountMinor,
  locale: Locale,
  t: Translate,
): { ok: true; fields: TransferFields } | Refusal {
  if (!account || !destination || destination.id === account.id) {
    return refused('toAccount', t('form.transferRequired'))
  }
  // The text shows a stored rate shortened; it goes back in full.
  const stored = storedTransferRate(subject, entry.transferRate, locale)
  const transfer = resolveTransfer({
    amount,
    sourceCurrency: account.currency,
    destinationCurrency: destination.currency,
    rateInput: stored ?? entry.transferRate,
    verbatim: stored !== null,
  })
  if (!transfer.ok) {
    const { reason } = transfer
    const text = rateRefusalText(reason, destination.currency, 'form.transferRateInvalid', t)
    return refused('transferRate', text)
  }
  const { transferAmount, transferFxRate } = transfer
  return { ok: true, fields: { transferAccountId: destination.id, transferAmount, transferFxRate } }
}

const refused = (place: Place, text: string): Refusal => ({ ok: false, place, text })

/** Writes a checked entry to its scope, in one database transaction. */
export async function saveEntry(
  { input, rescaled }: Checked,
  { entry, amount, currency }: Reading,
  subject: Subject,
  { scope, moved }: { scope: Scope; moved: boolean },
): Promise<void> {
  if (subject.kind === 'occurrence') {
    const { template, day } = subject
    const { posted } = await confirmRecurringOccurrence(template.id, day, input)
    if (!posted) throw new AlreadyRecordedError()
  } else if (subject.kind === 'edit') {
    const { row } = subject
    if (moved) await moveTransactionScope(row.id, scope, { ...input, tags: row.tags })
    else await updateTransaction(row.id, patchOf(input, rescaled, entry, subject))
  } else if (entry.repeat !== null && input.type !== 'transfer' && amount && currency) {
    const { type, accountId, categoryId = null, note = null } = input
    const recurrence = buildRecurringAfter(entry.repeat, entry.date, appNow())
    const template = { type, amount, currency, accountId, categoryId, note, autoPost: true }
    await createTransactionWithRecurring(input, { ...template, ...recurrence }, { scope })
  } else {
    await createTransaction(input, { scope })
  }
}

/** What an account is charged, and where it goes, follows from these. */
const MONEY = ['amount', 'accountId', 'transferAccountId', 'fxRate', 'transferFxRate'] as const

/**
 * What an edit changes: another device may have corrected whatever the user has left alone. Money is
 * written as a whole, since its parts belong together. The type stays.
 */
function patchOf(
  { type: _type, categoryId, date, note, ...money }: NewTransaction,
  rescaled: boolean,
  { type, categoryIds }: Entry,
  { row, cross }: Extract<Subject, { kind: 'edit' }>,
): TransactionPatch {
  const sameMoney =
    MONEY.every((field) => money[field] === row[field]) &&
    // An original that no longer agrees with the amount goes.
    money.original === (cross?.original ?? transactionOriginalOf(row))
  const { amount: _amount, ...terms } = money
  const recategorized = type !== 'transfer' && categoryIds[type] !== row.categoryId
  return {
    // The data layer scales the stored amount itself, from the row as it is by then.
    ...(!sameMoney && (rescaled ? terms : money)),
    ...(date !== row.date && { date }),
    ...(note !== row.note && { note }),
    // One that is gone could not be written once more.
    ...(recategorized && { categoryId }),
  }
}
