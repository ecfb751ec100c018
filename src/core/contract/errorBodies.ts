import { codeWithStatus, fieldOf } from './bodyFields'
import {
  ACCOUNT_DELETED,
  CLIENT_OUTDATED,
  EMAIL_CODE_INVALID,
  EMAIL_VERIFICATION_ERROR_STATUS,
  type EmailVerificationErrorCode,
  LOGIN_RATE_LIMITED,
  PASSWORD_INVALID,
  REGISTRATION_RATE_LIMITED,
  REPORT_REFUSAL_STATUS,
  type ReportRefusalCode,
} from './errorCodes'

export function isAccountDeletedBody(body: unknown): boolean {
  return fieldOf(body, 'code') === ACCOUNT_DELETED
}

export function isPasswordInvalidBody(body: unknown): boolean {
  return fieldOf(body, 'code') === PASSWORD_INVALID
}

export function isClientOutdatedBody(body: unknown): boolean {
  return fieldOf(body, 'code') === CLIENT_OUTDATED
}

/** The e-mail code refusal of an answer, or null. */
export function emailVerificationErrorCode(
  status: number,
  body: unknown,
): EmailVerificationErrorCode | null {
  return codeWithStatus(EMAIL_VERIFICATION_ERROR_STATUS, status, body)
}

/** The report refusal of an answer, or null. */
export function reportRefusalCode(status: number, body: unknown): ReportRefusalCode | null {
  return codeWithStatus(REPORT_REFUSAL_STATUS, status, body)
}

/** The messages a refusal carries, for developers and logs. */
export function apiErrorMessages(body: unknown): string[] {
  const message = fieldOf(body, 'message')
  const messages: unknown[] = Array.isArray(message) ? message : [message]
  return messages.filter((item) => typeof item === 'string')
}

/** Seconds to wait after too many registrations or sign-ins, or null. */
export function rateLimitRetryAfterSec(body: unknown): number | null {
  const isLoginLimit = fieldOf(body, 'code') === LOGIN_RATE_LIMITED
  return isLoginLimit ? retryAfter(body) : registrationRetryAfterSec(body)
}

/** Seconds to wait after too many registrations, or null. */
export function registrationRetryAfterSec(body: unknown): number | null {
  return fieldOf(body, 'code') === REGISTRATION_RATE_LIMITED ? retryAfter(body) : null
}

/** How many wrong e-mail codes are still allowed, or null when the answer doesn't say. */
export function emailCodeAttemptsLeft(body: unknown): number | null {
  if (fieldOf(body, 'code') !== EMAIL_CODE_INVALID) return null
  return wholeNumberFrom(0, fieldOf(body, 'attemptsLeft'))
}

function retryAfter(body: unknown): number | null {
  return wholeNumberFrom(1, fieldOf(body, 'retryAfter'))
}

function wholeNumberFrom(least: number, value: unknown): number | null {
  return typeof value === 'number' && Number.isInteger(value) && value >= least ? value : null
}
