import { type AmountMinor, parseMoneyInput, type TransactionOriginal } from '@/core'
import { AlreadyRecordedError } from '@/data/access/errors'
import { confirmRecurringOccurrence, createTransactionWithRecurring } from '@/data/access/recurring'
import {
  createTransaction,
  type NewTransaction,
  type TransactionPatch,
  updateTransaction,
} from '@/data/access/transactions'
import { originalColumns } from '@/data/money/originals'
import { rateRefusalText, resolveFxRate } from '@/data/money/rateInputs'
import { sameRate } from '@/data/money/ratePlans'
import { buildRecurringAfter } from '@/data/recurring/presets'
import type { TransactionRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { appNow, type Translate } from '@/i18n'
import { moveTransactionScope } from '@/sync'
import { moneyFractionError } from '@/ui/fields/moneyInput'
import { resolveCross } from './crossCharge'
import { rateOfPlan } from './rateBasis'
import type { Reading } from './reading'

/** The rows that say what is wrong with them; all else is said above the save button. */
export type Place = 'amount' | 'cross' | 'account' | 'toAccount' | 'transferRate' | 'form'

export type Refusal = {
  ok: false
  place: Place
  text: string
  /** Nothing else is known to be wrong: to ask for the rate once more may help. */
  lacksRate?: true
}

export type Checked = { ok: true; reading: Reading; input: NewTransaction }

/** What an entry is saved as, or the first thing that is wrong with it. */
export function checkEntry(reading: Reading, t: Translate): Checked | Refusal {
  const { subject, entry, account, currency, pricedIn, mainPlan } = reading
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
  const { amount, original } = charge

  if (reading.noticeOpen) return refused('form', t('fx.notice.unanswered'))
  const rate = rateOfPlan(mainPlan)
  if (rate === null) return { ...refused('form', t('fx.noRate.blocked')), lacksRate: true }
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

  const transfer = type === 'transfer' ? transferOf(reading, t) : NO_TRANSFER
  if (!transfer.ok) return transfer
  return {
    ok: true,
    reading,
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

type Charge = { amount: AmountMinor; original: TransactionOriginal | null }

/** What the account is charged for a typed amount. */
function chargeOf(
  { cross, crossTerms }: Reading,
  typed: AmountMinor,
  t: Translate,
): ({ ok: true } & Charge) | Refusal {
  if (!cross) return { ok: true, amount: typed, original: null }
  if (!crossTerms) return { ...refused('cross', t('form.fxRateInvalid')), lacksRate: true }
  const charge = resolveCross(typed, cross, crossTerms)
  if (charge.ok) return { ok: true, amount: charge.debited, original: charge.original }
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
  { account, destination, credit }: Reading,
  t: Translate,
): { ok: true; fields: TransferFields } | Refusal {
  if (!credit || !destination || destination.id === account?.id) {
    return refused('toAccount', t('form.transferRequired'))
  }
  if (!credit.ok) {
    const { reason } = credit
    const text = rateRefusalText(reason, destination.currency, 'form.transferRateInvalid', t)
    return refused('transferRate', text)
  }
  const { transferAmount, transferFxRate } = credit
  return { ok: true, fields: { transferAccountId: destination.id, transferAmount, transferFxRate } }
}

const refused = (place: Place, text: string): Refusal => ({ ok: false, place, text })

/**
 * Writes a checked entry to its scope, in one database transaction. `recheck` tells what the user's
 * changes come to on the edited transaction as it is by then.
 */
export async function saveEntry(
  checked: Checked,
  { scope, moved }: { scope: Scope; moved: boolean },
  recheck: (row: TransactionRecord) => Checked | Refusal,
): Promise<void> {
  const { input, reading } = checked
  const { subject, entry, amount, currency } = reading
  if (subject.kind === 'occurrence') {
    const { template, day } = subject
    const { posted } = await confirmRecurringOccurrence(template.id, day, input)
    if (!posted) throw new AlreadyRecordedError()
  } else if (subject.kind === 'edit') {
    const { id } = subject.row
    const onto = (row: TransactionRecord): Checked => {
      const renewed = recheck(row)
      // Where the two no longer go together, what the user has seen is what they get.
      return renewed.ok ? renewed : checked
    }
    if (moved) {
      await moveTransactionScope(id, scope, (row) => ({ ...onto(row).input, tags: row.tags }))
    } else await updateTransaction(id, (row) => patchOf(onto(row), row))
  } else if (entry.repeat !== null && input.type !== 'transfer' && amount && currency) {
    const { type, accountId, categoryId = null, note = null } = input
    const recurrence = buildRecurringAfter(entry.repeat, entry.date, appNow())
    const template = { type, amount, currency, accountId, categoryId, note, autoPost: true }
    await createTransactionWithRecurring(input, { ...template, ...recurrence }, { scope })
  } else {
    await createTransaction(input, { scope })
  }
}

/**
 * What an edit changes of the stored transaction. Money is written as a whole, since its parts belong
 * together. The type stays.
 */
function patchOf({ input, reading }: Checked, row: TransactionRecord): TransactionPatch {
  const { type, categoryId, date, note, ...money } = input
  const recategorized = type !== 'transfer' && reading.entry.categoryIds[type] !== row.categoryId
  return {
    ...(!isSameMoney(money, row) && money),
    ...(date !== row.date && { date }),
    ...(note !== row.note && { note }),
    // One that is gone could not be written once more.
    ...(recategorized && { categoryId }),
  }
}

/** What the account is charged, and where it goes, follows from these. */
const MONEY = ['amount', 'accountId', 'transferAccountId', 'transferAmount'] as const
const ORIGINAL = ['originalAmount', 'originalCurrency', 'originalFxRate'] as const

function isSameMoney(
  money: Omit<NewTransaction, 'type' | 'categoryId' | 'date' | 'note'>,
  row: TransactionRecord,
): boolean {
  // An original that no longer agrees with the amount goes.
  const original = originalColumns(money.original ?? null)
  return (
    MONEY.every((field) => money[field] === row[field]) &&
    ORIGINAL.every((field) => original[field] === row[field]) &&
    sameRate(money.fxRate, row.fxRate) &&
    sameRate(money.transferFxRate ?? null, row.transferFxRate)
  )
}
