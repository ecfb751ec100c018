import { confirmEmailVerificationRequest, sendEmailVerificationRequest } from '../api/reportsApi'
import type { ApiError } from '../request/apiError'
import { act, type Limited } from '../request/results'

// Reports by e-mail need an address that is known to be the user's.

/** Mails a code, unless the address is known already. */
export const mailVerificationCode = () =>
  act(
    '[reports] письмо с кодом не отправлено',
    async () => ({ status: await sendEmailVerificationRequest() }),
    (error) =>
      error.code === 'email_send_failed' ? { status: 'send_failed' as const } : limited(error),
  )

export const confirmVerificationCode = (code: string) =>
  act(
    '[reports] код из письма не проверен',
    async () => {
      await confirmEmailVerificationRequest(code)
      return { status: 'verified' as const }
    },
    (error) => {
      switch (error.code) {
        case 'email_code_invalid':
        case 'validation':
          return { status: 'invalid' as const, attemptsLeft: error.attemptsLeft }
        case 'email_code_expired':
          return { status: 'expired' as const }
        default:
          return limited(error)
      }
    },
  )

const limited = ({ status, retryAfterSec }: ApiError): Limited | null =>
  status === 429 ? { status: 'limited', retryAfterSec } : null
