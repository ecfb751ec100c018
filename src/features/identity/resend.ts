import type { Translate } from '@/i18n'

/** How long a new code has to wait for the last one. */
export const RESEND_COOLDOWN_SEC = 60

/** Rounded up, so that the wait is over when the label says so. */
export function resendLabel(waitSec: number, t: Translate): string {
  if (waitSec <= 0) return t('auth.verify.resend')
  if (waitSec <= 60) return t('auth.verify.resendIn', { seconds: waitSec })
  if (waitSec <= 3600) return t('auth.verify.resendInMinutes', { minutes: Math.ceil(waitSec / 60) })
  return t('auth.verify.resendInHours', { hours: Math.ceil(waitSec / 3600) })
}
