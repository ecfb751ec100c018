import { z } from 'zod'
import { filledTextSchema, uuidSchema } from './basicFields'

// Clients read these answers openly, so that the service can add fields. The strict twins hold the
// service to what is agreed.

export const authUserResponseSchema = z.object({
  id: uuidSchema,
  email: filledTextSchema,
  createdAt: filledTextSchema,
})

export const tokenPairResponseSchema = z.object({
  accessToken: filledTextSchema,
  refreshToken: filledTextSchema,
})

export const accountStateResponseSchema = z.object({
  /** Whether the account already holds budget data. */
  hasData: z.boolean(),
  mainCurrency: filledTextSchema.nullable(),
})

export const authResultResponseSchema = z.object({
  user: authUserResponseSchema,
  tokens: tokenPairResponseSchema,
  account: accountStateResponseSchema,
})
export type AuthResultResponse = z.infer<typeof authResultResponseSchema>

/** Without a refresh token, which the browser holds as a cookie. */
export const webAuthResultResponseSchema = z.object({
  user: authUserResponseSchema,
  account: accountStateResponseSchema,
  accessToken: filledTextSchema,
})

export const webRefreshResultResponseSchema = z.object({
  accessToken: filledTextSchema,
  user: authUserResponseSchema,
})

const strictUserSchema = z.strictObject(authUserResponseSchema.shape)
const strictAccountSchema = z.strictObject(accountStateResponseSchema.shape)

export const tokenPairResponseStrictSchema = z.strictObject(tokenPairResponseSchema.shape)
export const authResultResponseStrictSchema = z.strictObject({
  user: strictUserSchema,
  tokens: tokenPairResponseStrictSchema,
  account: strictAccountSchema,
})
export const webAuthResultResponseStrictSchema = z.strictObject({
  user: strictUserSchema,
  account: strictAccountSchema,
  accessToken: filledTextSchema,
})
export const webRefreshResultResponseStrictSchema = z.strictObject({
  accessToken: filledTextSchema,
  user: strictUserSchema,
})

/** The token for the sync service. */
export const powerSyncTokenResponseSchema = z.strictObject({ token: filledTextSchema })

export const googleNonceResponseSchema = z.object({ nonce: filledTextSchema })
export const googleStatusResponseSchema = z.strictObject({ enabled: z.boolean() })

/** How the account can be signed in to. */
export const signInMethodsResponseSchema = z.object({
  password: z.boolean(),
  google: z.boolean(),
  googleLinkedAt: filledTextSchema.nullable(),
})
export type SignInMethodsResponse = z.infer<typeof signInMethodsResponseSchema>

export const passwordResetConfirmResponseSchema = z.object({
  signInMethods: signInMethodsResponseSchema,
})

export const emailVerificationSendResponseSchema = z.object({
  status: z.enum(['sent', 'already_verified']),
})
export const emailVerificationConfirmResponseSchema = z.object({ status: z.literal('verified') })
