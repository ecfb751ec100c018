/*
 * Works out exchange rates by arithmetic instead of fetching them. quotesOn takes a day's quotes
 * from fixed tables, or from a currency's letters when no table has it, and sways the unpegged
 * ones a little by date. The quotes leave in two ways: publishRates writes rows for recent days
 * into the shared rows, and the signed-in route computes one day afresh for each call, without
 * reading those rows.
 */
import type { z } from 'zod'
import {
  ALL_CURRENCIES,
  API_PATHS,
  addCivilDays,
  type CivilDay,
  CLIENT_CAPABILITIES_HEADER,
  earlierDay,
  FX_PEG_CAPABILITY,
  FX_PUBLISHED_CAPABILITY,
  type FxRateQuote,
  fxRatesQuerySchema,
  fxRatesResponseSchema,
  hasAutoRate,
  parseCapabilities,
  toRateString,
} from '@/core'
import type { Backend } from './backend'
import type { Route } from './endpoints'
import { derivedId, type Rows } from './rows'

/** What a dollar buys on an ordinary day. */
const USUAL: Readonly<Record<string, number>> = {
  USD: 1,
  EUR: 0.92,
  GBP: 0.79,
  CHF: 0.88,
  RSD: 107.6,
  RUB: 92,
  KZT: 472,
  TRY: 34,
  JPY: 151,
  UAH: 41,
  GEL: 2.7,
  AMD: 388,
  CNY: 7.2,
}

/** Currencies that their banks hold at a fixed rate. */
const PEGGED: Readonly<Record<string, number>> = { AED: 3.6725, SAR: 3.75, QAR: 3.64, BHD: 0.376 }

const todayUtc = (): CivilDay => new Date().toISOString().slice(0, 10)

/** Made-up quotes: the same every time, plausible, and a little different every day. */
export function quotesOn(date: CivilDay): FxRateQuote[] {
  return ALL_CURRENCIES.filter(hasAutoRate).map((currency) => {
    const pegged = PEGGED[currency]
    const perUsd = pegged ?? usualRate(currency) * drift(currency, date)
    return {
      currency,
      date,
      perUsd: toRateString(perUsd.toFixed(6)) ?? '1',
      source: pegged ? 'peg' : 'erapi',
    }
  })
}

/** Between 1 and 1000 for a currency that has no usual rate here. */
function usualRate(currency: string): number {
  // The letters are folded into a number, so an unlisted currency gets the same rate on every run.
  // "SEK" would fold to 290514, leaving 114 after division by 300, which gives 10 to the power
  // 1.14, about 13.8.
  const letters = [...currency].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7)
  return USUAL[currency] ?? 10 ** ((letters % 300) / 100)
}

function drift(currency: string, date: CivilDay): number {
  if (currency === 'USD') return 1
  const dayNumber = Date.parse(date) / 86_400_000
  // The rate stays within one percent of the usual one and swings back in about 31 days. The first
  // letter sets the phase, so currencies that share it move together.
  return 1 + 0.01 * Math.sin(dayNumber / 5 + currency.charCodeAt(0))
}

/** Puts the quotes of the last days into the sync stream. */
export function publishRates(rows: Rows, days: number): void {
  const today = todayUtc()
  // Oldest day first and today last; with zero days the loop doesn't run.
  for (let age = days - 1; age >= 0; age--) {
    for (const { currency, date, perUsd, source } of quotesOn(addCivilDays(today, -age))) {
      // Currency and date alone make the id, so publishing a day again replaces its row.
      const id = derivedId(['fx-rate', currency, date])
      rows.put('fx_rates', { id, currency, date, per_usd: perUsd, source })
    }
  }
}

export function rateRoutes({ signedIn }: Backend): Route[] {
  return [
    signedIn('GET', API_PATHS.fxRates, {
      takes: fxRatesQuerySchema,
      gives: fxRatesResponseSchema,
      does({ date }, _, { headers }): z.input<typeof fxRatesResponseSchema> {
        const capabilities = parseCapabilities(String(headers[CLIENT_CAPABILITIES_HEADER] ?? ''))
        const quotes = quotesOn(earlierDay(date, todayUtc()))
        return {
          date,
          quotes: capabilities.has(FX_PEG_CAPABILITY)
            ? quotes
            : quotes.filter(({ source }) => source !== 'peg'),
          ...(capabilities.has(FX_PUBLISHED_CAPABILITY) && { published: true }),
        }
      },
    }),
  ]
}
