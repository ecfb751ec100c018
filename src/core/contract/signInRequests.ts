import { z } from 'zod'
import { existingPasswordSchema, filledTextSchema } from './basicFields'
import { currencyCodeSchema, localeSchema } from './fields'
import { googleIdTokenSchema, googleNonceSchema } from './proofs'

/** An address, trimmed and in lower case before it is checked. */
export const emailSchema = z.string().trim().toLowerCase().pipe(z.email())

/** A new password. */
export const passwordSchema = z.string().min(8).max(200)

const mailedCodeSchema = z.string().min(1).max(64)

// Password sign-in and registration.

export const registerSchema = z.strictObject({
  email: emailSchema,
  password: passwordSchema,
  mainCurrency: currencyCodeSchema,
  locale: localeSchema,
})
export const loginSchema = z.strictObject({ email: emailSchema, password: passwordSchema })
export const refreshSchema = z.strictObject({ refreshToken: filledTextSchema })
export const passwordResetRequestSchema = z.strictObject({ email: emailSchema })
export const passwordResetConfirmSchema = z.strictObject({
  token: z.string().min(1).max(4096),
  newPassword: passwordSchema,
})
export const registerConfirmSchema = z.strictObject({ email: emailSchema, code: mailedCodeSchema })
export const registerResendSchema = z.strictObject({ email: emailSchema })
export const emailVerificationConfirmSchema = z.strictObject({ code: mailedCodeSchema })
export const registrationMailKindSchema = z.enum(['attempt', 'code', 'exists'])

export const REGISTRATION_CODE_LENGTH = 6

/** The digits of a typed e-mail code, or null when they can't be one. */
export function normalizeRegistrationCode(typed: string): string | null {
  const code = typed.replace(/\s/g, '')
  return code.length === REGISTRATION_CODE_LENGTH && /^[0-9]+$/.test(code) ? code : null
}

// Google sign-in.

export const identityProviderSchema = z.enum(['google', 'apple'])
export const authNoncePurposeSchema = z.enum(['signin', 'reauth', 'link', 'spent', 'signup'])

/** Form of the tickets that link an account or create one. */
export const googleLinkTicketSchema = z.string().min(1).max(256)

const googleSignInFields = {
  idToken: googleIdTokenSchema,
  mainCurrency: currencyCodeSchema.optional(),
  locale: localeSchema.optional(),
  nonce: googleNonceSchema,
}

export const googleSignInSchema = z.strictObject(googleSignInFields).check(checkTermsPaired)
export const googleLinkSchema = z.strictObject({
  linkTicket: googleLinkTicketSchema,
  password: existingPasswordSchema,
})
export const googleSignupSchema = z.strictObject({
  signupTicket: googleLinkTicketSchema,
  mainCurrency: currencyCodeSchema,
  locale: localeSchema,
})
export const googleConnectSchema = z.strictObject({
  idToken: googleIdTokenSchema,
  nonce: googleNonceSchema,
  password: existingPasswordSchema.optional(),
})

// The web's variants: the same bodies, and whether the sign-in outlives the browser session.

const webFields = { remember: z.boolean() }

export const webLoginSchema = loginSchema.extend(webFields)
export const webRegisterSchema = registerSchema.extend(webFields)
export const webRegisterConfirmSchema = registerConfirmSchema.extend(webFields)
export const webGoogleSignInSchema = z
  .strictObject({ ...googleSignInFields, ...webFields })
  .check(checkTermsPaired)
export const webGoogleLinkSchema = googleLinkSchema.extend(webFields)
export const webGoogleSignupSchema = googleSignupSchema.extend(webFields)

/** Currency and language of a new account are useless one without the other. */
function checkTermsPaired(
  context: z.core.ParsePayload<{ mainCurrency?: string | undefined; locale?: string | undefined }>,
): void {
  const { mainCurrency, locale } = context.value
  if ((mainCurrency === undefined) === (locale === undefined)) return
  context.issues.push({
    code: 'custom',
    message: 'mainCurrency and locale go together',
    path: [locale === undefined ? 'locale' : 'mainCurrency'],
    input: context.value,
  })
}
