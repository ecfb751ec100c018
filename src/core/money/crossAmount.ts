import { isKnownCurrency } from './currencies'
import {
  amountByRate,
  divideHalfEven,
  isStorableRateString,
  parseRateInputString,
  pow10,
  type RateString,
  rateFromAmounts,
} from './decimal'
import {
  type AmountMinor,
  convertMinor,
  currencyExponent,
  fxRateFromString,
  parseMoneyInput,
} from './money'

/** An operation's own side when it was made in another currency than its account's. */
export type TransactionOriginal = { amount: AmountMinor; currency: string; fxRate: RateString }

/** The three columns in which a row keeps its original: all set, or none. */
export type OriginalColumns = {
  originalAmount?: AmountMinor | null
  originalCurrency?: string | null
  originalFxRate?: RateString | null
}

/** What an operation charges to its account, with the rate that its original records. */
export type CrossAmountResult =
  | { ok: true; amount: AmountMinor; fxRateAudit: RateString }
  | { ok: false; reason: 'too_small' | 'bad_rate' }

/** An expense amount from outside the app's forms, or why it is refused. */
export type ExpenseAmountResult =
  | { ok: true; minor: AmountMinor }
  | {
      ok: false
      reason: 'currency' | 'invalid' | 'separator' | 'fraction'
      maxFraction: number | null
    }

/** Charges an operation to an account, by a typed rate or by the amount the bank debited. */
export function resolveCrossAmount(
  originalMinor: AmountMinor,
  operationCurrency: string,
  accountCurrency: string,
  basis: { rate: string } | { debitedMinor: AmountMinor },
): CrossAmountResult {
  requireInteger(originalMinor, 'resolveCrossAmount: originalMinor')
  if (originalMinor <= 0) return { ok: false, reason: 'too_small' }
  if (isSameCurrency(operationCurrency, accountCurrency)) {
    return { ok: true, amount: originalMinor, fxRateAudit: '1' }
  }

  if ('debitedMinor' in basis) {
    const amount = basis.debitedMinor
    requireInteger(amount, 'resolveCrossAmount: debitedMinor')
    if (amount <= 0) return { ok: false, reason: 'too_small' }
    const implied = rateFromAmounts(amount, originalMinor, operationCurrency, accountCurrency)
    if (!isStorableRateString(implied)) return { ok: false, reason: 'bad_rate' }
    return { ok: true, amount, fxRateAudit: implied }
  }

  const rate = parseRateInputString(basis.rate)
  if (rate === null || !isStorableRateString(rate)) return { ok: false, reason: 'bad_rate' }
  const amount = amountByRate(originalMinor, operationCurrency, accountCurrency, rate)
  return amount > 0 ? { ok: true, amount, fxRateAudit: rate } : { ok: false, reason: 'too_small' }
}

/** The debited amount after its original amount was changed, at the same rate. */
export function rescaleDebited(
  amount: AmountMinor,
  oldOriginal: AmountMinor,
  newOriginal: AmountMinor,
): AmountMinor {
  requireInteger(amount, 'rescaleDebited: amount')
  requireInteger(oldOriginal, 'rescaleDebited: oldOriginal')
  requireInteger(newOriginal, 'rescaleDebited: newOriginal')
  if (oldOriginal <= 0) throw new Error('rescaleDebited: oldOriginal must be positive')
  return Number(divideHalfEven(BigInt(amount) * BigInt(newOriginal), BigInt(oldOriginal)))
}

/** A row's original; null without one, "partial" when columns are missing. */
export function transactionOriginalOf(
  row: OriginalColumns,
): TransactionOriginal | 'partial' | null {
  const amount = row.originalAmount ?? null
  const currency = row.originalCurrency ?? null
  const fxRate = row.originalFxRate ?? null
  if (amount === null && currency === null && fxRate === null) return null
  if (amount === null || currency === null || fxRate === null) return 'partial'
  return { amount, currency, fxRate }
}

/** How far a stored amount may lie from its original at the recorded rate. */
export function originalTolerance(
  originalAmount: AmountMinor,
  originalCurrency: string,
  accountCurrency: string,
): number {
  // Rates once had 8 decimals: half of the last one, in the account's minor units, rounded up.
  const dividend = BigInt(Math.abs(originalAmount)) * pow10(currencyExponent(accountCurrency))
  const divisor = 2n * pow10(8 + currencyExponent(originalCurrency))
  return Number((dividend + divisor - 1n) / divisor) + 1
}

/** Whether a row's original is complete and still agrees with the row's amount. */
export function isOriginalConsistent(
  row: OriginalColumns & { amount: AmountMinor; currency: string },
): boolean {
  const original = transactionOriginalOf(row)
  if (original === null || original === 'partial') return false
  const { amount, currency, fxRate } = original
  if (!isPositiveAmount(amount) || isSameCurrency(currency, row.currency)) return false
  if (!/^[0-9]+(\.[0-9]+)?$/.test(fxRate)) return false
  // The service tests the same rule in floats; an exact conversion here would disagree with it.
  const rate = fxRateFromString(fxRate)
  if (rate <= 0) return false
  const expected = convertMinor(amount, currency, row.currency, rate)
  return Math.abs(expected - row.amount) <= originalTolerance(amount, currency, row.currency)
}

/** Reads an expense amount given either in minor units or as text with a decimal point. */
export function expenseAmountMinor(
  { amount, amountText }: { amount?: number; amountText?: string },
  currency: string,
): ExpenseAmountResult {
  if (!isKnownCurrency(currency)) return refused('currency')
  if ((amount === undefined) === (amountText === undefined)) return refused('invalid')
  if (amountText === undefined) return positiveExpense(amount)
  if (amountText.includes(',')) return refused('separator')
  const parsed = parseMoneyInput(amountText, currency)
  if (parsed.ok) return positiveExpense(parsed.minor)
  return refused(parsed.reason === 'fraction' ? 'fraction' : 'invalid', parsed.maxFraction)
}

function positiveExpense(minor: AmountMinor | undefined): ExpenseAmountResult {
  return minor !== undefined && isPositiveAmount(minor) ? { ok: true, minor } : refused('invalid')
}

function refused(
  reason: 'currency' | 'invalid' | 'separator' | 'fraction',
  maxFraction: number | null = null,
): ExpenseAmountResult {
  return { ok: false, reason, maxFraction }
}

function isPositiveAmount(amount: number): boolean {
  return Number.isSafeInteger(amount) && amount > 0
}

function isSameCurrency(a: string, b: string): boolean {
  return a.toUpperCase() === b.toUpperCase()
}

function requireInteger(value: number, name: string): void {
  if (!Number.isSafeInteger(value)) throw new Error(`${name} is not an integer`)
}
