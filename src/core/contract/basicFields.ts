import { z } from 'zod'
import { isCivilDay } from '../calendar'

// Building blocks of the schemas in this folder; nobody outside needs them.

/** Any version and variant: one odd id must not break the reading of a whole answer. */
export const uuidSchema = z.guid()

export const filledTextSchema = z.string().min(1)

/** Not `z.int()`, which also refuses whole numbers beyond the safe range. */
export const wholeNumberSchema = z
  .number()
  .refine(Number.isInteger, { error: 'Expected a whole number', abort: true })

/** A counter or an amount that may be zero. */
export const countSchema = wholeNumberSchema.min(0)

/** A moment, given as such, in milliseconds since 1970 or as an ISO 8601 text. */
export const momentSchema = z
  .union([z.date(), z.number(), z.string()], 'Invalid date')
  .transform((value, context) => {
    const moment = typeof value === 'string' ? parseIsoMoment(value) : new Date(value)
    if (!Number.isNaN(moment.getTime())) return moment
    context.addIssue('Invalid date')
    return z.NEVER
  })

/** A password as it was once set, whatever rules hold for new ones. */
export const existingPasswordSchema = z.string().min(1).max(200)

const ISO_MOMENT = /^(\d{4}-\d{2}-\d{2})(T\d{2}:\d{2}(:\d{2}(\.\d+)?)?(Z|[+-]\d{2}:\d{2})?)?$/

/** Checks the day first, since engines carry 30 February into March. */
function parseIsoMoment(text: string): Date {
  const day = ISO_MOMENT.exec(text)?.[1]
  return new Date(day && isCivilDay(day) ? text : Number.NaN)
}
