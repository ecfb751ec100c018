import { type Decimal, parseDecimal, pow10 } from '../money/decimal'
import { type AmountMinor, currencyExponent } from '../money/money'
import type { IdParts } from '../seeds/ids'
import { type SeedCategoryKey, type SeedNamePair, seedLocale } from '../seeds/seeds'

/** One value for each default question, in their order. */
type PerQuery<T> = readonly [T, T, T]

/** A saved question that a new user starts with. */
export type DefaultQuickQuery = {
  key: string
  categoryKey: SeedCategoryKey
  label: SeedNamePair
}

export const DEFAULT_QUICK_QUERIES: PerQuery<DefaultQuickQuery> = [
  {
    key: 'food-for-two',
    categoryKey: 'food-delivery',
    label: { ru: 'Могу заказать еду на двоих?', en: 'Can I order food for two?' },
  },
  {
    key: 'taxi-home',
    categoryKey: 'transport',
    label: { ru: 'Поедем домой на такси?', en: 'Can we take a taxi home?' },
  },
  {
    key: 'night-out',
    categoryKey: 'leisure',
    label: { ru: 'Можно сходить развлечься?', en: 'Can I afford a night out?' },
  },
]

/** Prices in whole units of the currency. */
export const DEFAULT_QUICK_QUERY_PRICES = {
  RSD: [4000, 1500, 5000],
  EUR: [40, 15, 50],
  USD: [50, 20, 60],
  KZT: [15000, 3000, 20000],
  RUB: [3000, 1000, 4000],
  TRY: [1500, 500, 2000],
} as const satisfies Record<string, PerQuery<number>>

/** The currency whose prices are converted into all that have none of their own. */
export const DEFAULT_QUICK_QUERY_BASE_CURRENCY = 'EUR'

export const QUICK_QUERY_SEED_TAG = 'seed-quick-query'

/** The published units of a currency per US dollar, as a decimal text. */
export type PerUsdLookup = (currency: string) => string | null | undefined

export type DefaultQuickQueryRow = {
  key: string
  categoryKey: SeedCategoryKey
  label: string
  amount: AmountMinor
  currency: string
  order: number
}

const PRICES = new Map<string, PerQuery<number>>(Object.entries(DEFAULT_QUICK_QUERY_PRICES))

/** What a price may begin with to look like a price. */
const NICE_MANTISSAS = [10n, 12n, 15n, 20n, 25n, 30n, 40n, 50n, 60n, 70n, 80n]

export function defaultQuickQueryIdParts(scopeKey: string, key: string): IdParts {
  return [scopeKey, QUICK_QUERY_SEED_TAG, key]
}

/** The nice number nearest to a quotient; of two equally near ones the larger. */
export function roundToNiceSeries(numerator: bigint, denominator: bigint): Decimal {
  if (numerator <= 0n || denominator <= 0n) throw new RangeError('roundToNiceSeries: > 0')
  const magnitude = String(numerator).length - String(denominator).length
  // Everything is compared as whole numbers: this many decimals are enough for each candidate.
  const decimals = Math.max(0, 3 - magnitude)
  const target = numerator * pow10(decimals)

  let nearest: Decimal = { digits: 0n, scale: 0 }
  let nearestDistance: bigint | null = null
  for (let exponent = magnitude - 3; exponent <= magnitude; exponent += 1) {
    for (const mantissa of NICE_MANTISSAS) {
      const offset = mantissa * pow10(exponent + decimals) * denominator - target
      const distance = offset < 0n ? -offset : offset
      if (nearestDistance !== null && distance > nearestDistance) continue
      nearestDistance = distance
      nearest =
        exponent >= 0
          ? { digits: mantissa * pow10(exponent), scale: 0 }
          : { digits: mantissa, scale: -exponent }
    }
  }
  return nearest
}

/** What the default questions ask about in a currency; null when it can't be priced. */
export function defaultQuickQueryAmounts(
  currency: string,
  perUsd: PerUsdLookup,
): PerQuery<AmountMinor> | null {
  const code = currency.toUpperCase()
  const unit = pow10(currencyExponent(code))
  const listed = PRICES.get(code)
  if (listed) return perQuery(listed, (price) => price * Number(unit))

  const rate = perUsdRate(code, perUsd)
  const baseRate = perUsdRate(DEFAULT_QUICK_QUERY_BASE_CURRENCY, perUsd)
  if (!rate || !baseRate) return null
  const [food, taxi, night] = perQuery(
    DEFAULT_QUICK_QUERY_PRICES[DEFAULT_QUICK_QUERY_BASE_CURRENCY],
    (price) =>
      minorUnits(
        roundToNiceSeries(
          BigInt(price) * rate.digits * pow10(baseRate.scale),
          baseRate.digits * pow10(rate.scale),
        ),
        unit,
      ),
  )
  return food && taxi && night ? [food, taxi, night] : null
}

/** The questions to seed, ready to store; null when the currency can't be priced. */
export function defaultQuickQueryRows(
  currency: string,
  language: string,
  perUsd: PerUsdLookup,
): PerQuery<DefaultQuickQueryRow> | null {
  const amounts = defaultQuickQueryAmounts(currency, perUsd)
  if (!amounts) return null
  const locale = seedLocale(language)
  return perQuery(DEFAULT_QUICK_QUERIES, ({ key, categoryKey, label }, order) => ({
    key,
    categoryKey,
    label: label[locale],
    amount: amounts[order],
    currency: currency.toUpperCase(),
    order,
  }))
}

function perQuery<A, B>(
  [food, taxi, night]: PerQuery<A>,
  make: (value: A, order: 0 | 1 | 2) => B,
): PerQuery<B> {
  return [make(food, 0), make(taxi, 1), make(night, 2)]
}

function perUsdRate(currency: string, perUsd: PerUsdLookup): Decimal | null {
  if (currency === 'USD') return { digits: 1n, scale: 0 }
  const rate = parseDecimal(perUsd(currency)?.trim() ?? '')
  return rate && rate.digits > 0n ? rate : null
}

/** The price in minor units; null when the currency has no such amount. */
function minorUnits(price: Decimal, unit: bigint): AmountMinor | null {
  const scaled = price.digits * unit
  const divisor = pow10(price.scale)
  const amount = Number(scaled / divisor)
  return scaled % divisor === 0n && Number.isSafeInteger(amount) ? amount : null
}
