import { type AmountMinor, amountByRate, type RateString } from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import { type FxRateRefusal, needsFxRate, resolveFxRate } from '@/data/money/rateInputs'
import type { AccountRecord } from '@/data/schema/records'
import type { DateLocale } from '@/i18n'
import { formatFxRateInput } from '@/ui/fields/rateInput'

// An opening balance in another currency counts in the total once it has a rate into the main one.

/** Whether the form asks for a rate; a balance that can't be read yet asks for none. */
export const needsInitialRate = (
  balance: AmountMinor | null,
  currency: string | null,
  mainCurrency: string | null,
): boolean => Boolean(balance) && needsFxRate(currency, mainCurrency)

/** An account in its stored currency has its own rate; any other choice takes that of the day. */
export function suggestedRate({
  account,
  currency,
  mainCurrency,
  dayRate,
  locale,
}: {
  account: AccountRecord | undefined
  currency: string | null
  mainCurrency: string | null
  dayRate: RateString | null
  locale: DateLocale
}): string {
  if (!needsFxRate(currency, mainCurrency)) return ''
  const rate = account?.currency === currency ? storedRate(account, mainCurrency) : dayRate
  return rate === null ? '' : formatFxRateInput(rate, locale)
}

/** None if it leads into a former main currency. */
function storedRate(account: AccountRecord | undefined, main: string | null): RateString | null {
  if (!account?.initialMainCurrency || !main) return null
  return sameCurrency(account.initialMainCurrency, main) ? account.initialFxRate : null
}

type InitialRateCheck =
  { ok: true; rate?: RateString } | { ok: false; reason: FxRateRefusal | 'required' }

/** The rate to save; untouched money may go on without one. */
export function checkInitialRate({
  balance,
  currency,
  mainCurrency,
  text,
  moneyChanged,
}: {
  balance: AmountMinor
  currency: string
  mainCurrency: string | null
  text: string
  moneyChanged: boolean
}): InitialRateCheck {
  if (!needsInitialRate(balance, currency, mainCurrency)) return { ok: true }
  if (text.trim() === '') return moneyChanged ? { ok: false, reason: 'required' } : { ok: true }
  const typed = { txCurrency: currency, mainCurrency, fxRateInput: text, amount: balance }
  const resolved = resolveFxRate(typed)
  return resolved.ok ? { ok: true, rate: resolved.fxRate } : resolved
}

type Money = { amount: AmountMinor; currency: string }

/** The stored opening balance in the main currency: as it counts now, and as it would at a rate. */
export function initialPreview(
  account: AccountRecord,
  mainCurrency: string,
  rate: RateString,
): { ok: true; before: Money | null; after: Money } | { ok: false; reason: FxRateRefusal } {
  const { initialBalance: amount, currency, initialBalanceMain, initialMainCurrency } = account
  const given = { txCurrency: currency, mainCurrency, fxRateInput: rate, amount, verbatim: true }
  const resolved = resolveFxRate(given)
  if (!resolved.ok) return resolved
  return {
    ok: true,
    before:
      initialBalanceMain !== null && initialMainCurrency
        ? { amount: initialBalanceMain, currency: initialMainCurrency }
        : null,
    after: { amount: amountByRate(amount, currency, mainCurrency, rate), currency: mainCurrency },
  }
}
