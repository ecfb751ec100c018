import type { PlainMessageKey, Translate } from '@/i18n'
import { ApiError } from '@/services'
import { LocalDataUntouchedError } from '@/sync'

/** The wait after a refused registration whose answer names none. */
const DEFAULT_RETRY_AFTER_SEC = 60

const TEXTS: Partial<Record<ApiError['code'], PlainMessageKey>> = {
  invalid_credentials: 'auth.errors.invalidCredentials',
  email_taken: 'auth.errors.emailTaken',
  validation: 'auth.errors.validation',
  network: 'auth.errors.network',
  server: 'auth.errors.server',
  session_expired: 'auth.errors.sessionExpired',
  reset_link_invalid: 'auth.errors.resetLinkInvalid',
  registration_code_invalid: 'auth.errors.codeInvalid',
  google_token_invalid: 'auth.google.tokenInvalid',
  google_nonce_expired: 'auth.google.nonceExpired',
  google_email_unverified: 'auth.google.emailUnverified',
  google_already_linked: 'auth.google.alreadyLinked',
  google_link_ticket_invalid: 'auth.google.linkExpired',
  google_account_not_found: 'auth.google.notFound',
  google_unavailable: 'auth.google.unavailable',
  google_disabled: 'auth.google.unavailable',
  google_signup_ticket_invalid: 'auth.google.signupExpired',
}

/** What the user reads when a step of signing in has failed. */
export function authErrorText(error: unknown, t: Translate): string {
  const wait = registrationRetryAfter(error)
  if (wait !== null) return t('auth.errors.registrationRateLimited', { minutes: minutesOf(wait) })
  if (error instanceof LocalDataUntouchedError) return t('auth.errors.syncDisabled')
  if (!(error instanceof ApiError)) return t('auth.errors.generic')
  if (error.code === 'rate_limited') return rateLimitText(error.retryAfterSec, t)
  return t(TEXTS[error.code] ?? 'auth.errors.generic')
}

/** How many seconds nobody can register from here; null when that wasn't the failure. */
export const registrationRetryAfter = (error: unknown): number | null =>
  error instanceof ApiError && error.code === 'registration_rate_limited'
    ? (error.retryAfterSec ?? DEFAULT_RETRY_AFTER_SEC)
    : null

/** Too many attempts; the service may have told how long to wait. */
export const rateLimitText = (retryAfterSec: number | null, t: Translate): string =>
  retryAfterSec === null
    ? t('auth.errors.rateLimited')
    : t('auth.errors.loginRateLimited', { minutes: minutesOf(retryAfterSec) })

/** Rounded up, so that the wait is over when the text says so. */
const minutesOf = (seconds: number): number => Math.ceil(seconds / 60)
