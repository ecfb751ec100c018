import { type Insertable, type SqlBool, sql } from 'kysely'
import { addCivilDays, type CivilDay, FX_QUOTE_MAX_AGE_DAYS, type FxQuote } from '@/core'
import { db } from '../database'
import type { KavroTables } from '../schema/records'

/*
 * Published quotes against the US dollar. The service keeps the last weeks on the device; older
 * days are asked for when needed, and kept in a cache that never leaves the device. There a quote
 * serves the day that was asked for: the next day may have a newer one, and the rate of a day must
 * not depend on which others were looked up before, unless the service can't be asked.
 */

/** A damaged quote must not stand before an older one that still serves. */
const IS_INTACT = sql<SqlBool>`currency <> '' and cast(per_usd as real) > 0 and per_usd not glob '*[^0-9.]*'`

/** The quotes of these currencies that the service keeps on the device, the oldest first. */
export const fxQuotesQuery = (currencies: readonly string[]) =>
  db
    .selectFrom('fxRates')
    .select(['currency', 'date', 'perUsd', 'source'])
    .where('currency', 'in', quoted(currencies))
    .where(IS_INTACT)
    .orderBy('date')

/** The newest quote of every currency that can serve this day. */
export const latestQuotesQuery = (day: CivilDay) =>
  db
    .selectFrom('fxRates')
    // SQLite takes the other columns from the row that the latest date stands in.
    .select(({ fn }) => ['currency', fn.max('date').as('date'), 'perUsd', 'source'])
    .where('date', '>=', oldestFor(day))
    .where('date', '<=', day)
    .where(IS_INTACT)
    .groupBy('currency')

/** Those of them that can serve this day. */
export const readFxQuotes = (currencies: readonly string[], day: CivilDay): Promise<FxQuote[]> =>
  fxQuotesQuery(currencies).where('date', '>=', oldestFor(day)).where('date', '<=', day).execute()

const cachedQuotes = () => db.selectFrom('fxRatesCache').select(['currency', 'date', 'perUsd'])

export const readCachedQuotes = (
  currencies: readonly string[],
  day: CivilDay,
): Promise<FxQuote[]> =>
  cachedQuotes()
    .where(
      'id',
      'in',
      quoted(currencies).map((currency) => cacheId(currency, day)),
    )
    .execute()

/** Those kept for any day that can serve this one. */
export const readQuotesKeptNear = (
  currencies: readonly string[],
  day: CivilDay,
): Promise<FxQuote[]> =>
  cachedQuotes()
    .where('currency', 'in', quoted(currencies))
    .where('date', '>=', oldestFor(day))
    .where('date', '<=', day)
    .orderBy('id', 'desc')
    .execute()

const cacheId = (currency: string, askedFor: CivilDay): string =>
  `${currency.toUpperCase()}:${askedFor}`

/** The dollar is what all others are quoted in. */
const quoted = (currencies: readonly string[]): string[] =>
  [...new Set(currencies.map((currency) => currency.toUpperCase()))].filter(
    (currency) => currency !== 'USD',
  )

const oldestFor = (day: CivilDay): CivilDay => addCivilDays(day, -FX_QUOTE_MAX_AGE_DAYS)

/** Whether the service keeps any quotes on this device at all. */
export async function hasPublishedQuotes(): Promise<boolean> {
  const quote = await db.selectFrom('fxRates').select('id').limit(1).executeTakeFirst()
  return quote !== undefined
}

/**
 * Keeps the quotes of an older day for its next lookup. It leaves known ones alone: every change of this table
 * makes recurring transactions that lack a rate ask again, and they would do so for ever.
 */
export async function storeHistory(day: CivilDay, quotes: readonly FxQuote[]): Promise<void> {
  if (quotes.length === 0) return
  const rows = new Map<string, Insertable<KavroTables['fxRatesCache']>>()
  for (const { currency, date, perUsd } of quotes) {
    const id = cacheId(currency, day)
    const known = rows.get(id)
    if (date <= day && (!known || date > known.date)) rows.set(id, { id, currency, date, perUsd })
  }
  await db.transaction().execute(async (tx) => {
    const known = await tx
      .selectFrom('fxRatesCache')
      .select(['id', 'perUsd'])
      .where('id', 'in', [...rows.keys()])
      .execute()
    for (const { id, perUsd } of known) {
      if (rows.get(id)?.perUsd === perUsd) rows.delete(id)
    }
    if (rows.size === 0) return
    await tx
      .deleteFrom('fxRatesCache')
      .where('id', 'in', [...rows.keys()])
      .execute()
    await tx
      .insertInto('fxRatesCache')
      .values([...rows.values()])
      .execute()
  })
}

export async function clearHistoryCache(): Promise<void> {
  await db.deleteFrom('fxRatesCache').execute()
}
