import { codeWithStatus, fieldOf } from './bodyFields'

export const GOOGLE_TOKEN_INVALID = 'google_token_invalid'
export const GOOGLE_EMAIL_UNVERIFIED = 'google_email_unverified'
/** The address has a password account; the ticket in the body links Google to it. */
export const GOOGLE_LINK_REQUIRED = 'google_link_required'
export const GOOGLE_ALREADY_LINKED = 'google_already_linked'
export const GOOGLE_LINK_TICKET_INVALID = 'google_link_ticket_invalid'
/** Nobody has this Google account; the ticket in the body creates one. */
export const GOOGLE_ACCOUNT_NOT_FOUND = 'google_account_not_found'
export const GOOGLE_UNAVAILABLE = 'google_unavailable'
export const GOOGLE_DISABLED = 'google_disabled'
export const REAUTH_GOOGLE_REQUIRED = 'reauth_google_required'
export const REAUTH_PASSWORD_REQUIRED = 'reauth_password_required'
export const GOOGLE_REAUTH_INVALID = 'google_reauth_invalid'
export const GOOGLE_UNLINK_LAST_METHOD = 'google_unlink_last_method'
export const GOOGLE_SIGNUP_TICKET_INVALID = 'google_signup_ticket_invalid'
export const GOOGLE_SUBJECT_TAKEN = 'google_subject_taken'
export const GOOGLE_NONCE_EXPIRED = 'google_nonce_expired'

export const GOOGLE_AUTH_ERROR_CODES = [
  GOOGLE_TOKEN_INVALID,
  GOOGLE_EMAIL_UNVERIFIED,
  GOOGLE_LINK_REQUIRED,
  GOOGLE_ALREADY_LINKED,
  GOOGLE_LINK_TICKET_INVALID,
  GOOGLE_ACCOUNT_NOT_FOUND,
  GOOGLE_UNAVAILABLE,
  GOOGLE_DISABLED,
  REAUTH_GOOGLE_REQUIRED,
  REAUTH_PASSWORD_REQUIRED,
  GOOGLE_REAUTH_INVALID,
  GOOGLE_UNLINK_LAST_METHOD,
  GOOGLE_SIGNUP_TICKET_INVALID,
  GOOGLE_SUBJECT_TAKEN,
  GOOGLE_NONCE_EXPIRED,
] as const
export type GoogleAuthErrorCode = (typeof GOOGLE_AUTH_ERROR_CODES)[number]

export const GOOGLE_AUTH_ERROR_STATUS: Readonly<Record<GoogleAuthErrorCode, number>> = {
  [GOOGLE_TOKEN_INVALID]: 401,
  [GOOGLE_EMAIL_UNVERIFIED]: 401,
  [GOOGLE_LINK_REQUIRED]: 409,
  [GOOGLE_ALREADY_LINKED]: 409,
  [GOOGLE_LINK_TICKET_INVALID]: 401,
  [GOOGLE_ACCOUNT_NOT_FOUND]: 404,
  [GOOGLE_UNAVAILABLE]: 503,
  [GOOGLE_DISABLED]: 404,
  [REAUTH_GOOGLE_REQUIRED]: 403,
  [REAUTH_PASSWORD_REQUIRED]: 403,
  [GOOGLE_REAUTH_INVALID]: 403,
  [GOOGLE_UNLINK_LAST_METHOD]: 409,
  [GOOGLE_SIGNUP_TICKET_INVALID]: 401,
  [GOOGLE_SUBJECT_TAKEN]: 409,
  [GOOGLE_NONCE_EXPIRED]: 403,
}

/** No refusal: the step goes on with a code that was e-mailed. */
export const GOOGLE_EMAIL_CODE_SENT = 'google_email_code_sent'

export const GOOGLE_NONCE_TTL_SEC = 600
export const GOOGLE_LINK_TICKET_TTL_SEC = 300
export const GOOGLE_SIGNUP_TICKET_TTL_SEC = 600
/** Oldest Google ID token that the service accepts. */
export const GOOGLE_TOKEN_MAX_AGE_SEC = 300

/** Google hands out the addresses of this domain itself, so its word on them counts. */
export const GOOGLE_AUTHORITATIVE_DOMAIN = 'gmail.com'

/** The Google refusal of an answer, or null. */
export function googleAuthErrorCode(status: number, body: unknown): GoogleAuthErrorCode | null {
  return codeWithStatus(GOOGLE_AUTH_ERROR_STATUS, status, body)
}

/** The ticket that links Google to an existing password account, or null. */
export function linkTicketFromBody(status: number, body: unknown): string | null {
  if (googleAuthErrorCode(status, body) !== GOOGLE_LINK_REQUIRED) return null
  return filledText(fieldOf(body, 'linkTicket'))
}

/** The ticket that creates an account for a new Google user, or null. */
export function signupTicketFromBody(status: number, body: unknown): string | null {
  if (googleAuthErrorCode(status, body) !== GOOGLE_ACCOUNT_NOT_FOUND) return null
  return filledText(fieldOf(body, 'signupTicket'))
}

/** The address that a Google step's code was e-mailed to, or null. */
export function emailCodeSentFromBody(status: number, body: unknown): string | null {
  if (status !== 202 || fieldOf(body, 'code') !== GOOGLE_EMAIL_CODE_SENT) return null
  return filledText(fieldOf(body, 'email'))
}

/** Whether Google itself runs the mailbox, as a hosted domain or as consumer mail. */
export function googleVouchesForEmail(email: string, hostedDomain: string | null): boolean {
  if (hostedDomain) return true
  const at = email.lastIndexOf('@')
  const domain = email.slice(at + 1)
  return at > 0 && domain.trim().toLowerCase() === GOOGLE_AUTHORITATIVE_DOMAIN
}

function filledText(value: unknown): string | null {
  return typeof value === 'string' && value !== '' ? value : null
}
