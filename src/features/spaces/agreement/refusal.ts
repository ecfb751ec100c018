import { CONTRIBUTION_AGREEMENT, RETIRE_INVALID } from '@/core'
import { MainCurrencyChangedError } from '@/data/access/errors'
import {
  LegacyAccountGoneError,
  LegacySkipError,
  LegacyTemplateDueError,
  NetworkRequiredError,
} from '@/data/contributions/agreementSave'
import { ContributionPendingSyncError } from '@/data/contributions/pairs'
import type { PlainMessageKey } from '@/i18n'
import { ApiError } from '@/services'
import { MonthNotPostedError } from './saveAnswer'

type RefusalKey = Extract<PlainMessageKey, `space.agreement.refusal.${string}`>

/** What went wrong with an answer, and what the user can do about it. */
export function agreementRefusalKey(error: unknown): RefusalKey {
  if (error instanceof NetworkRequiredError) return 'space.agreement.refusal.network'
  if (error instanceof ContributionPendingSyncError) return 'space.agreement.refusal.pending-sync'
  if (error instanceof LegacyTemplateDueError) {
    return error.reason === 'due'
      ? 'space.agreement.refusal.legacy-due'
      : 'space.agreement.refusal.legacy-confirm'
  }
  if (error instanceof LegacyAccountGoneError) return 'space.agreement.refusal.legacy-account'
  if (error instanceof LegacySkipError) return 'space.agreement.refusal.legacy-skip'
  if (error instanceof MainCurrencyChangedError) return 'space.agreement.refusal.epoch-changed'
  if (error instanceof MonthNotPostedError) {
    return error.reason === 'no-rate'
      ? 'space.agreement.refusal.month-no-rate'
      : 'space.agreement.refusal.month-failed'
  }
  if (error instanceof ApiError) {
    if (error.status === 0) return 'space.agreement.refusal.network'
    if (error.bodyCode === CONTRIBUTION_AGREEMENT) return 'space.agreement.refusal.agreement'
    if (error.bodyCode === RETIRE_INVALID) return 'space.agreement.refusal.retire-invalid'
  }
  return 'space.agreement.refusal.failed'
}
