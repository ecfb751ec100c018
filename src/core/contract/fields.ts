import { z } from 'zod'
import { isCivilDay } from '../calendar'
import { isKnownCurrency, isStorableRateString } from '../money'
import { wholeNumberSchema } from './basicFields'

/** A known code in any letter case, which it keeps; whoever stores it turns it to capitals. */
export const currencyCodeSchema = z.string().refine(isKnownCurrency, 'Unknown currency code')

/** A day that the calendar has, as YYYY-MM-DD. */
export const isoDateSchema = z
  .string()
  .regex(/^\d{4}-\d{2}-\d{2}$/, { error: 'Expected calendar date as YYYY-MM-DD', abort: true })
  .refine(isCivilDay, 'Invalid calendar date')

/** An amount of a transaction in minor units. */
export const transactionAmountSchema = wholeNumberSchema.positive()

/** An exchange rate as records keep it. */
export const fxRateStringSchema = z
  .string()
  .refine(isStorableRateString, 'Expected positive decimal rate')

/** What was really paid, for a transaction in another currency than its account's. */
export const transactionOriginalSchema = z.object({
  amount: transactionAmountSchema,
  currency: currencyCodeSchema,
  fxRate: fxRateStringSchema,
})

/** The most characters that the name of an account or a category may have. */
export const NAME_MAX = 100

export const CATEGORY_DESCRIPTION_MAX = 200

/** A typed category description; a blank one is none. */
export const categoryDescriptionInputSchema = z
  .string()
  .trim()
  .max(CATEGORY_DESCRIPTION_MAX)
  .transform((text) => (text === '' ? null : text))
  .nullable()

export const localeSchema = z.enum(['ru', 'en'])
export type Locale = z.infer<typeof localeSchema>

/** Named entries, since a list of number-like values would come back sorted. */
export const timeFormatSchema = z.enum({ hours24: '24', hours12: '12' })
export const DEFAULT_TIME_FORMAT = '24'
export type TimeFormat = z.infer<typeof timeFormatSchema>

export const dateFormatSchema = z.enum(['auto', 'dmy_dot', 'dmy_slash', 'ymd_dash', 'mdy_slash'])
export const DEFAULT_DATE_FORMAT = 'auto'
export type DateFormat = z.infer<typeof dateFormatSchema>

export const weekStartSchema = z.enum(['monday', 'sunday'])
export const DEFAULT_WEEK_START = 'monday'

export const spaceRoleSchema = z.enum(['owner', 'member'])

/** The body of requests that carry nothing. */
export const emptyBodySchema = z.strictObject({})
