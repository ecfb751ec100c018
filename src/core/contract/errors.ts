import {
  emailVerificationErrorCode,
  isAccountDeletedBody,
  isClientOutdatedBody,
  isPasswordInvalidBody,
  registrationRetryAfterSec,
  reportRefusalCode,
} from './errorBodies'
import {
  ACCOUNT_DELETED,
  CLIENT_OUTDATED,
  type EmailVerificationErrorCode,
  PASSWORD_INVALID,
  REGISTRATION_RATE_LIMITED,
  type ReportRefusalCode,
} from './errorCodes'
import { GOOGLE_DISABLED, type GoogleAuthErrorCode, googleAuthErrorCode } from './googleErrors'
import { API_PATHS } from './paths'

/** Every code that an answer of the service can turn into. */
export type ApiErrorCode =
  | 'network'
  | 'validation'
  | 'session_expired'
  | 'invalid_credentials'
  | 'unauthorized'
  | 'unexpected'
  | 'email_taken'
  | 'reset_link_invalid'
  | 'registration_code_invalid'
  | 'rate_limited'
  | 'not_implemented'
  | 'server'
  | typeof ACCOUNT_DELETED
  | typeof PASSWORD_INVALID
  | typeof CLIENT_OUTDATED
  | typeof REGISTRATION_RATE_LIMITED
  | GoogleAuthErrorCode
  | ReportRefusalCode
  | EmailVerificationErrorCode

const paths = (...keys: (keyof typeof API_PATHS)[]): ReadonlySet<string> =>
  new Set(keys.map((key) => API_PATHS[key]))

const REFRESH_PATHS = paths('refresh', 'webRefresh')
const PASSWORD_SIGN_IN_PATHS = paths('login', 'webLogin', 'googleLink', 'webGoogleLink')
const ERASURE_PATHS = paths('account', 'accountPersonalData')
const REGISTRATION_PATHS = paths('register', 'webRegister', 'registerResend')
const CODE_CONFIRMATION_PATHS = paths(
  'registerConfirm',
  'webRegisterConfirm',
  'googleConfirm',
  'webGoogleConfirm',
)
/** The status endpoint is left out: it answers even where Google sign-in is off. */
const GOOGLE_PATHS = paths(
  'googleNonce',
  'googleReauthNonce',
  'signInMethods',
  'google',
  'googleLink',
  'webGoogle',
  'webGoogleLink',
  'googleConfirm',
  'webGoogleConfirm',
  'googleUnlink',
  'googleSignup',
  'webGoogleSignup',
  'googleConnect',
)

/** The client's code for a failed answer; what the body says comes first. */
export function apiErrorCodeFromBody(status: number, path: string, body: unknown): ApiErrorCode {
  if (status === 401 && isAccountDeletedBody(body)) return ACCOUNT_DELETED
  if (status === 403 && isPasswordInvalidBody(body)) return PASSWORD_INVALID
  if (status === 426 && isClientOutdatedBody(body)) return CLIENT_OUTDATED
  const known =
    googleAuthErrorCode(status, body) ??
    reportRefusalCode(status, body) ??
    emailVerificationErrorCode(status, body)
  if (known) return known
  if (status === 429 && registrationRetryAfterSec(body) !== null) return REGISTRATION_RATE_LIMITED
  return apiErrorCode(status, path)
}

/** The client's code for a failed answer by its status (0 when none arrived) and path alone. */
export function apiErrorCode(status: number, path: string): ApiErrorCode {
  switch (status) {
    case 0:
      return 'network'
    case 400:
      return 'validation'
    case 401:
      if (REFRESH_PATHS.has(path)) return 'session_expired'
      return PASSWORD_SIGN_IN_PATHS.has(path) ? 'invalid_credentials' : 'unauthorized'
    case 403:
      return ERASURE_PATHS.has(path) ? PASSWORD_INVALID : 'unexpected'
    case 404:
      return GOOGLE_PATHS.has(path) ? GOOGLE_DISABLED : 'unexpected'
    case 409:
      return GOOGLE_PATHS.has(path) ? 'unexpected' : 'email_taken'
    case 410:
      if (path === API_PATHS.passwordResetConfirm) return 'reset_link_invalid'
      return CODE_CONFIRMATION_PATHS.has(path) ? 'registration_code_invalid' : 'unexpected'
    case 429:
      return REGISTRATION_PATHS.has(path) ? REGISTRATION_RATE_LIMITED : 'rate_limited'
    case 501:
      return 'not_implemented'
    default:
      return status >= 500 ? 'server' : 'unexpected'
  }
}
