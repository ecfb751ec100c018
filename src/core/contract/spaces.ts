import { z } from 'zod'
import { countSchema, filledTextSchema, uuidSchema } from './basicFields'
import { currencyCodeSchema, isoDateSchema } from './fields'

/** Members of one space, its creator included. */
export const SPACE_MAX_MEMBERS = 2
export const SPACE_MAX_MEMBERSHIPS_PER_USER = 1

/** Longest names, after trimming. */
export const SPACE_NAME_MAX = 60
export const DISPLAY_NAME_MAX = 40

/** Digits and capitals without I, L, O and U, which are easily misread. */
export const INVITE_CODE_ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ'
export const INVITE_CODE_LENGTH = 8
export const INVITE_TTL_MS = 86_400_000

/** Cleans a typed invite code and mends its lookalike letters; neither checks nor shortens it. */
export function normalizeInviteCode(typed: string): string {
  return typed.toUpperCase().replace(/[\s-]/g, '').replace(/[IL]/g, '1').replace(/O/g, '0')
}

/** Whether a cleaned text is an invite code. */
export function isInviteCode(code: string): boolean {
  const characters = [...code]
  return (
    characters.length === INVITE_CODE_LENGTH &&
    characters.every((character) => INVITE_CODE_ALPHABET.includes(character))
  )
}

/** A code as people read it, also while it is being typed: "AB12-CD34". */
export function formatInviteCode(typed: string): string {
  const code = normalizeInviteCode(typed).slice(0, INVITE_CODE_LENGTH)
  return code.length > 4 ? `${code.slice(0, 4)}-${code.slice(4)}` : code
}

export const spaceNameSchema = z.string().trim().min(1).max(SPACE_NAME_MAX)

/** A member's name as the space shows it. */
export const displayNameSchema = z.string().trim().min(1).max(DISPLAY_NAME_MAX)

/** A code as typed; the result is the cleaned code. */
export const inviteCodeSchema = z
  .string()
  .overwrite(normalizeInviteCode)
  .refine(isInviteCode, 'Invalid invite code')

export const createSpaceSchema = z.strictObject({
  /** Chosen by the client, so that a repeated request makes no second space. */
  id: uuidSchema,
  name: spaceNameSchema,
  currency: currencyCodeSchema,
  displayName: displayNameSchema,
})

export const renameSpaceSchema = z.strictObject({ name: spaceNameSchema })

export const acceptInviteSchema = z.strictObject({
  code: inviteCodeSchema,
  displayName: displayNameSchema,
  localDay: isoDateSchema.optional(),
})

export const contributionAmountMinorSchema = countSchema.refine(
  Number.isSafeInteger,
  'Amount out of range',
)

/** What a member agrees to contribute every month; null skips the question. */
export const spaceContributionSchema = z
  .strictObject({
    amountMinor: contributionAmountMinorSchema.nullable(),
    currency: currencyCodeSchema,
    /** An own recurring contribution that the agreement replaces. */
    retireTemplateId: uuidSchema.optional(),
    newGeneration: z.boolean().optional(),
    localDay: isoDateSchema.optional(),
  })
  .refine((body) => body.retireTemplateId === undefined || body.amountMinor !== null, {
    error: 'retireTemplateId requires an amount',
    path: ['retireTemplateId'],
  })

export const createInviteResponseSchema = z.strictObject({
  code: filledTextSchema,
  expiresAt: filledTextSchema,
})

export const acceptInviteResponseSchema = z.strictObject({ spaceId: uuidSchema })

export const spaceContributionResponseSchema = z
  .object({
    spaceId: uuidSchema,
    userId: uuidSchema,
    amountMinor: countSchema.nullable(),
    currency: currencyCodeSchema.nullable(),
    answeredAt: filledTextSchema,
    /** Generation of the agreement, 0 before the first. */
    contributionSeq: countSchema,
  })
  .refine(
    ({ amountMinor, currency }) => (amountMinor === null) === (currency === null),
    'amountMinor and currency must be both set or both null',
  )
export type SpaceContributionResponse = z.infer<typeof spaceContributionResponseSchema>
