import { z } from 'zod'
import { existingPasswordSchema } from './basicFields'

export const googleIdTokenSchema = z.string().min(1).max(8192)
export const googleNonceSchema = z.string().min(1).max(256)

export const googleProofSchema = z.strictObject({
  idToken: googleIdTokenSchema,
  nonce: googleNonceSchema,
})

export const deletionPasswordSchema = z.strictObject({ password: existingPasswordSchema })

export const sessionRevokeBodySchema = z.strictObject({
  password: existingPasswordSchema.optional(),
})

const googleProofBodySchema = z.strictObject({ google: googleProofSchema })

/** Proof of identity for a sensitive action: the password or a fresh Google sign-in. */
export const reauthProofSchema = z.union([deletionPasswordSchema, googleProofBodySchema])

/** The same for actions that some accounts may do without a proof. */
export const sessionRevokeProofSchema = z.union([sessionRevokeBodySchema, googleProofBodySchema])
