import type { Translate } from '@/i18n'
import type { CodeRefusal, MailRefusal } from '@/services/reports/emailVerification'

/** Why an address could not be verified. */
export type EmailProblem = MailRefusal | CodeRefusal | { status: 'offline' } | { status: 'failed' }

/** How long the service asks to wait; it may leave that out. */
export const waitOf = ({ retryAfterSec }: { retryAfterSec: number | null }) => retryAfterSec ?? 60

export function emailProblemText(problem: EmailProblem, t: Translate): string {
  switch (problem.status) {
    case 'invalid':
      return problem.attemptsLeft === null
        ? t('reportSettings.verify.error.invalid')
        : t('reportSettings.verify.invalidLeft', { left: problem.attemptsLeft })
    case 'limited': {
      const wait = waitOf(problem)
      return wait > 3600
        ? t('reportSettings.verify.rateLimitedHours', { hours: Math.ceil(wait / 3600) })
        : t('reportSettings.verify.error.rate_limited', { minutes: Math.ceil(wait / 60) || 1 })
    }
    default:
      return t(`reportSettings.verify.error.${problem.status}`)
  }
}
