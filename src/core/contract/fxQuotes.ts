import { z } from 'zod'
import { currencyCodeSchema, fxRateStringSchema, isoDateSchema } from './fields'

/** Where a quote comes from. */
export const fxRateSourceSchema = z.enum(['erapi', 'yahoo', 'peg'])
export const fxOnDeviceSchema = z.enum(['0', '1'])
/** What made the service fetch quotes. */
export const fxFetchTriggerSchema = z.enum(['schedule', 'startup', 'manual', 'backfill'])

export const fxRatesQuerySchema = z.strictObject({ date: isoDateSchema })

/** What one US dollar bought on a day. */
export const fxRateQuoteSchema = z.strictObject({
  currency: currencyCodeSchema,
  date: isoDateSchema,
  perUsd: fxRateStringSchema,
  source: fxRateSourceSchema,
})
export type FxRateQuote = z.infer<typeof fxRateQuoteSchema>

export const fxRatesResponseSchema = z.strictObject({
  /** The day asked for; a quote may be older. */
  date: isoDateSchema,
  quotes: z.array(fxRateQuoteSchema),
  published: z.boolean().optional(),
})
