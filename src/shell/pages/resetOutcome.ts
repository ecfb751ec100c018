import { ApiError } from '@/services'

/** Why a password was not reset; "linkInvalid" takes a new link, the rest another try. */
type ResetFailure = 'linkInvalid' | 'rateLimited' | 'network' | 'validation' | 'failed'

const FAILURES: Partial<Record<ApiError['code'], ResetFailure>> = {
  reset_link_invalid: 'linkInvalid',
  rate_limited: 'rateLimited',
  network: 'network',
  validation: 'validation',
}

export const resetOutcome = (error: unknown): ResetFailure =>
  (error instanceof ApiError && FAILURES[error.code]) || 'failed'

export const RESET_ERROR_KEY = {
  rateLimited: 'auth.errors.rateLimited',
  network: 'auth.errors.network',
  validation: 'auth.errors.validation',
  failed: 'auth.errors.generic',
} as const satisfies Record<Exclude<ResetFailure, 'linkInvalid'>, string>
