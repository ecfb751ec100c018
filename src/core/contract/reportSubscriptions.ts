/*
 * Defines the bodies and answers for report subscriptions and derives how many a user can have.
 * Requests are strict and refuse unknown keys, while the response schema drops them. The channel
 * and period enums feed both the bodies and the limit, so a new value in either raises the limit
 * too.
 */
import { z } from 'zod'
import { filledTextSchema, uuidSchema } from './basicFields'

export const reportChannelSchema = z.enum(['email', 'push'])
export const reportPeriodSchema = z.enum(['week', 'month'])
/** What became of one delivery. */
export const reportOutboxOutcomeSchema = z.enum(['sent', 'unknown', 'failed'])

/** "UTC" or an IANA zone name such as "Europe/Moscow". */
export const REPORT_TIME_ZONE_FORMAT = /^(UTC|[a-z][a-z0-9_+-]*(\/[a-z0-9_+-]+)+)$/i
export const REPORT_TIME_ZONE_MAX_LENGTH = 64

/**
 * Checks form, not existence: "Foo/Bar" passes. Case is kept as typed, so "utc" stays "utc".
 */
export const reportTimeZoneSchema = z
  .string()
  .min(1)
  .max(REPORT_TIME_ZONE_MAX_LENGTH)
  .regex(REPORT_TIME_ZONE_FORMAT)

/**
 * Both nullable fields must be sent, as null if need be.
 */
export const createReportSubscriptionSchema = z
  .strictObject({
    /** Null for the personal budget. */
    spaceId: uuidSchema.nullable(),
    channel: reportChannelSchema,
    period: reportPeriodSchema,
    detailed: z.boolean(),
    timeZone: reportTimeZoneSchema.nullable(),
  })
  .refine((body) => !body.detailed || body.channel === 'email', 'detailed is email only')

/**
 * The body has no channel, so the rule that ties detailed to e-mail can't be checked here and
 * needs the stored subscription.
 */
export const updateReportSubscriptionSchema = z
  .strictObject({
    detailed: z.boolean().optional(),
    timeZone: reportTimeZoneSchema.nullable().optional(),
  })
  .refine((body) => body.detailed !== undefined || body.timeZone !== undefined, 'nothing to update')

/**
 * The zone is read as plain text, so an answer isn't refused over its form.
 */
export const reportSubscriptionResponseSchema = z.object({
  id: uuidSchema,
  spaceId: uuidSchema.nullable(),
  channel: reportChannelSchema,
  period: reportPeriodSchema,
  detailed: z.boolean(),
  timeZone: z.string().nullable(),
  /** The last period that was reported. */
  lastPeriodKey: filledTextSchema,
  createdAt: z.string(),
  updatedAt: z.string(),
})
export type ReportSubscription = z.infer<typeof reportSubscriptionResponseSchema>

export const reportSubscriptionListResponseSchema = z.array(reportSubscriptionResponseSchema)

export const REPORT_PERIOD_COUNT = reportPeriodSchema.options.length
export const REPORT_CHANNEL_COUNT = reportChannelSchema.options.length

/** One subscription per period and channel, for the personal budget and for each space. */
export function maxReportSubscriptions(spaces: number): number {
  // With 3 spaces: 2 periods * 2 channels * (1 + 3) = 16.
  return REPORT_PERIOD_COUNT * REPORT_CHANNEL_COUNT * (1 + Math.max(0, spaces))
}
