import {
  type AmountMinor,
  type RateString,
  resolveCrossAmount,
  type TransactionOriginal,
} from '@/core'
import { sameCurrency } from './mainCurrency'
import { resolveFxRate, resolveTransfer } from './rateInputs'

/** What an account gives to or gets from a contribution. */
export type ContributionSide = {
  accountId: string
  amount: AmountMinor
  /** From the account's currency to the main one of its scope. */
  fxRate: RateString
  /** The main currency that `fxRate` was chosen for. */
  pricedIn?: string
}

/** Money that goes from the owner's own account to one of a space. */
export type ContributionInput = {
  from: ContributionSide
  to: ContributionSide
  date: Date
  note: string | null
}

/** Why an occurrence can't be written, for the log. */
type Refused = { ok: false; message: string }

// ---- Income and expenses ---------------------------------------------------------------------

type Debit = { amount: AmountMinor; currency: string; original: TransactionOriginal | null }

/** What an occurrence takes from or gives to its account, whose currency may be another. */
export function occurrenceDebit(template: {
  amount: AmountMinor
  templateCurrency: string
  accountCurrency: string
  crossRate: RateString | null
}): ({ ok: true } & Debit) | Refused {
  const { amount, crossRate } = template
  const from = template.templateCurrency.toUpperCase()
  const to = template.accountCurrency.toUpperCase()
  if (from === to) return { ok: true, amount, currency: to, original: null }
  if (crossRate === null) return noRate(from, to)
  const debit = resolveCrossAmount(amount, from, to, { rate: crossRate })
  if (!debit.ok) return unusable(`${crossRate} ${from} -> ${to}`, debit.reason)
  const original = { amount, currency: from, fxRate: debit.fxRateAudit }
  return { ok: true, amount: debit.amount, currency: to, original }
}

// ---- Contributions ---------------------------------------------------------------------------

type Account = { accountId: string; currency: string }

/** The two accounts, and what leads into the main currencies of their scopes. */
type Accounts = {
  from: Account
  to: Account
  personalMain: string
  fromMainRate: RateString | null
  spaceMain: string
  toMainRate: RateString | null
  date: Date
}

type Contribution = { ok: true; input: ContributionInput } | Refused

/** An occurrence of a template whose amount is in the paying account's currency. */
export function contributionOccurrenceInput(
  occurrence: Accounts & {
    amount: AmountMinor
    transferRate: RateString | null
    note: string | null
  },
): Contribution {
  const { amount, from, to, transferRate, note } = occurrence
  const credited = converted(amount, from.currency, to.currency, transferRate)
  return credited.ok ? contribution(occurrence, amount, credited.amount, note) : credited
}

/** A month's agreed contribution: both amounts come from the one that was agreed on. */
export function agreementOccurrenceInput(
  occurrence: Accounts & {
    amount: AmountMinor
    budgetCurrency: string
    budgetToFromRate: RateString | null
    budgetToTargetRate: RateString | null
  },
): Contribution {
  const { amount, budgetCurrency, from, to } = occurrence
  const paid = converted(amount, budgetCurrency, from.currency, occurrence.budgetToFromRate)
  if (!paid.ok) return paid
  const credited = converted(amount, budgetCurrency, to.currency, occurrence.budgetToTargetRate)
  return credited.ok ? contribution(occurrence, paid.amount, credited.amount, null) : credited
}

function contribution(
  accounts: Accounts,
  paid: AmountMinor,
  credited: AmountMinor,
  note: string | null,
): Contribution {
  const { personalMain, fromMainRate, spaceMain, toMainRate, date } = accounts
  const from = side(accounts.from, paid, personalMain, fromMainRate)
  if (!from.ok) return from
  const to = side(accounts.to, credited, spaceMain, toMainRate)
  if (!to.ok) return to
  return { ok: true, input: { from: from.side, to: to.side, date, note } }
}

function side(
  { accountId, currency }: Account,
  amount: AmountMinor,
  pricedIn: string,
  rate: RateString | null,
): { ok: true; side: ContributionSide } | Refused {
  if (rate === null && !sameCurrency(currency, pricedIn)) return noRate(currency, pricedIn)
  const priced = resolveFxRate({
    txCurrency: currency,
    mainCurrency: pricedIn,
    fxRateInput: rate ?? '1',
    amount,
    verbatim: true,
  })
  if (!priced.ok) return unusable(`${currency} -> ${pricedIn}`, priced.reason)
  return { ok: true, side: { accountId, amount, fxRate: priced.fxRate, pricedIn } }
}

function converted(
  amount: AmountMinor,
  from: string,
  to: string,
  rate: RateString | null,
): { ok: true; amount: AmountMinor } | Refused {
  if (rate === null && !sameCurrency(from, to)) return noRate(from, to)
  const transfer = resolveTransfer({
    amount,
    sourceCurrency: from,
    destinationCurrency: to,
    rateInput: rate ?? '1',
    verbatim: true,
  })
  if (!transfer.ok) return unusable(`${from} -> ${to}`, transfer.reason)
  return { ok: true, amount: transfer.transferAmount }
}

const noRate = (from: string, to: string): Refused => refused(`нет курса ${from} -> ${to}`)

const unusable = (rate: string, reason: string): Refused =>
  refused(`курс ${rate} непригоден (${reason})`)

const refused = (message: string): Refused => ({ ok: false, message })
