import { confirmEmailVerificationRequest, sendEmailVerificationRequest } from '../api/reportsApi'
import type { ApiError } from '../request/apiError'
import { act, done, type Limited, type RemoteActionResult } from '../request/results'

// Reports by e-mail need an address that is known to be the user's.

export type MailRefusal = { status: 'send_failed' } | Limited
export type CodeRefusal =
  { status: 'invalid'; attemptsLeft: number | null } | { status: 'expired' } | Limited

/** Mails a code, unless the address is known already. */
export const mailVerificationCode = (): Promise<
  RemoteActionResult<MailRefusal, { status: 'done'; answer: 'sent' | 'already_verified' }>
> =>
  act(
    '[reports] письмо с кодом не отправлено',
    async () => ({ status: 'done' as const, answer: await sendEmailVerificationRequest() }),
    (error): MailRefusal | null =>
      error.code === 'email_send_failed' ? { status: 'send_failed' } : limited(error),
  )

export const confirmVerificationCode = (code: string): Promise<RemoteActionResult<CodeRefusal>> =>
  act(
    '[reports] код из письма не проверен',
    () => done(confirmEmailVerificationRequest(code)),
    codeRefusal,
  )

function codeRefusal(error: ApiError): CodeRefusal | null {
  switch (error.code) {
    case 'email_code_invalid':
    case 'validation':
      return { status: 'invalid', attemptsLeft: error.attemptsLeft }
    case 'email_code_expired':
      return { status: 'expired' }
    default:
      return limited(error)
  }
}

const limited = ({ status, retryAfterSec }: ApiError): Limited | null =>
  status === 429 ? { status: 'limited', retryAfterSec } : null
