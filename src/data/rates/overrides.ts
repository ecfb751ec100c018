import {
  canonicalFxPair,
  type FxOverride,
  invertRateForStorage,
  isStorableRateString,
  toRateString,
} from '@/core'
import { ValidationError } from '../access/errors'
import { newOwnRow } from '../access/newRow'
import { nextUpdatedAt } from '../access/rules'
import { db } from '../database'
import { intactOnly, isIntactOverride } from '../money/intact'
import { ownerId } from '../owner/owner'
import type { DataHandle, FxRateOverrideRecord } from '../schema/records'
import { notifyRecurringRetry } from '../signals/recurringRetry'

/*
 * The owner's own rates. One holds for every day and in every scope, and goes before all published
 * quotes. Each pair is stored one way round, whichever way it was typed.
 */

/** Sets the owner's rate of a pair: units of `to` per unit of `from`. */
export async function setFxRateOverride(
  from: string,
  to: string,
  rate: string,
): Promise<FxOverride> {
  const pair = canonicalFxPair(from, to)
  const stored = { baseCurrency: pair.base, quoteCurrency: pair.quote }
  const override = { ...stored, rate: storedRate(from, to, rate, pair.inverted) }
  await db.transaction().execute(async (tx) => {
    const known = await liveOverrides(tx, stored)
    for (const { id, updatedAt } of known) {
      await tx
        .updateTable('fxRateOverrides')
        .set({ rate: override.rate, updatedAt: nextUpdatedAt(updatedAt) })
        .where('id', '=', id)
        .execute()
    }
    if (known.length > 0) return
    await tx
      .insertInto('fxRateOverrides')
      .values({ ...newOwnRow(), ...override })
      .execute()
  })
  notifyRecurringRetry('own-rates')
  return override
}

function storedRate(from: string, to: string, typed: string, inverted: boolean): string {
  const refuse = (why: string) => new ValidationError(`свой курс ${from} -> ${to}: ${why}`)
  const rate = toRateString(typed)
  if (rate === null || !isStorableRateString(rate)) throw refuse('не записываемый курс')
  if (!inverted) return rate
  // More digits than a rate has, so that turning it back gives the very rate that was typed.
  const turned = invertRateForStorage(rate)
  if (!isStorableRateString(turned)) throw refuse('обращённый курс не записывается')
  return turned
}

/** Goes back to published rates for a pair. */
export async function clearFxRateOverride(from: string, to: string): Promise<void> {
  const { base, quote } = canonicalFxPair(from, to)
  await db.transaction().execute(async (tx) => {
    const known = await liveOverrides(tx, { baseCurrency: base, quoteCurrency: quote })
    for (const { id, updatedAt } of known) {
      const at = nextUpdatedAt(updatedAt)
      await tx
        .updateTable('fxRateOverrides')
        .set({ deletedAt: at, updatedAt: at })
        .where('id', '=', id)
        .execute()
    }
  })
  notifyRecurringRetry('own-rates')
}

/** Devices that set a rate at the same time may each have added a row. */
const liveOverrides = (tx: DataHandle, pair: Omit<FxOverride, 'rate'>) =>
  tx
    .selectFrom('fxRateOverrides')
    .select(['id', 'updatedAt'])
    .where('userId', '=', ownerId())
    .where('deletedAt', 'is', null)
    .where('baseCurrency', '=', pair.baseCurrency)
    .where('quoteCurrency', '=', pair.quoteCurrency)
    .execute()

export const fxOverridesQuery = () =>
  intactOnly(
    db
      .selectFrom('fxRateOverrides')
      .selectAll()
      .where('userId', '=', ownerId())
      .where('deletedAt', 'is', null),
    isIntactOverride,
  )

export const readFxOverrides = async (): Promise<FxOverride[]> =>
  overridesOf(await fxOverridesQuery().execute())

/** One rate for each pair: of several rows, the one changed last. */
export function overridesOf(rows: readonly FxRateOverrideRecord[]): FxOverride[] {
  const latest = new Map<string, FxRateOverrideRecord>()
  for (const row of rows) {
    if (row.deletedAt || !isIntactOverride(row)) continue
    const pair = `${row.baseCurrency}:${row.quoteCurrency}`.toUpperCase()
    const known = latest.get(pair)
    if (!known || row.updatedAt > known.updatedAt) latest.set(pair, row)
  }
  return Array.from(latest.values(), ({ baseCurrency, quoteCurrency, rate }) => ({
    baseCurrency: baseCurrency.toUpperCase(),
    quoteCurrency: quoteCurrency.toUpperCase(),
    rate,
  }))
}
