import { z } from 'zod'
import { isStorableRateString } from '@/core'

/** An exchange rate that a write takes from its caller. */
export const rateInputSchema = z
  .string()
  .refine(isStorableRateString, 'fxRate must be a positive decimal rate storable in numeric')

/** Whether an operation refused its input as malformed, before it looked at any stored row. */
export const isSchemaFailure = (error: unknown): error is z.ZodError => error instanceof z.ZodError
