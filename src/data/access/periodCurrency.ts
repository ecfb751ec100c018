import { type AmountMinor, convertMinor, currencyExponent } from '@/core'
import { localDayOf } from '@/i18n'
import type { DataHandle } from '../schema/records'
import { PERSONAL_SCOPE } from '../scope/scope'
import { scopeWhere, updateRow, yieldingUpdatedAt } from './rules'

/**
 * The month's budget follows the main currency while it has no spending: after a change here, or
 * once this device has heard of one, as it may have begun the month in the former currency. It gives
 * way to a limit that was set on another device meanwhile, and then follows when that is here.
 */
export async function moveEmptyCurrentPeriod(
  handle: DataHandle,
  mainCurrency: string,
  today: Date,
): Promise<void> {
  const day = localDayOf(today)
  const period = await handle
    .selectFrom('budgetPeriods')
    .selectAll()
    .where(scopeWhere('budgetPeriods', PERSONAL_SCOPE))
    .where('deletedAt', 'is', null)
    .where('periodType', '=', 'monthly')
    .where('periodStart', '<=', day)
    .where('periodEnd', '>=', day)
    .where('currency', '!=', mainCurrency)
    .executeTakeFirst()
  if (!period) return

  const priced = await handle
    .selectFrom('transactions')
    .select('date')
    .where(scopeWhere('transactions', PERSONAL_SCOPE))
    .where('deletedAt', 'is', null)
    .where('mainCurrency', '=', period.currency)
    .where('date', 'is not', null)
    .execute()
  const hasSpending = priced.some(({ date }) => {
    const spentOn = localDayOf(date)
    return period.periodStart <= spentOn && spentOn <= period.periodEnd
  })
  if (hasSpending) return
  const { currency } = period
  await updateRow(handle, 'budgetPeriods', period, {
    currency: mainCurrency,
    totalLimit: sameNumber(period.totalLimit, currency, mainCurrency),
    updatedAt: yieldingUpdatedAt(period.updatedAt),
  })

  if (currencyExponent(currency) === currencyExponent(mainCurrency)) return
  const plans = await handle
    .selectFrom('budgetAllocations')
    .selectAll()
    .where(scopeWhere('budgetAllocations', PERSONAL_SCOPE))
    .where('deletedAt', 'is', null)
    .where('budgetPeriodId', '=', period.id)
    .where('plannedAmount', 'is not', null)
    .execute()
  for (const plan of plans) {
    await updateRow(handle, 'budgetAllocations', plan, {
      plannedAmount: sameNumber(plan.plannedAmount, currency, mainCurrency),
      updatedAt: yieldingUpdatedAt(plan.updatedAt),
    })
  }
}

/** What was planned as 1,000.00 euros becomes 1,000 yen, which have no minor units, not 100,000. */
const sameNumber = (amount: AmountMinor | null, from: string, to: string): AmountMinor | null =>
  amount === null || currencyExponent(from) === currencyExponent(to)
    ? amount
    : convertMinor(amount, from, to, 1)
