import { GOOGLE_LINK_TICKET_TTL_SEC } from '@/core'
import { appNow, type Translate } from '@/i18n'
import { ApiError } from '@/services'
import { authErrorText } from '../identity/errorTexts'
import type { SignupTicket } from './unknownGoogle'

/** What a sign-in asks for. Google's tickets open two steps, each for some minutes. */
export type Step =
  | { kind: 'form' }
  | { kind: 'code'; email: string; via: 'form' | 'google'; mailedAt: number }
  | { kind: 'link'; ticket: string; expiresAt: number }
  | { kind: 'signup'; ticket: string; expiresAt: number }

export const FORM: Step = { kind: 'form' }

export const signupStep = ({ value, expiresAt }: SignupTicket): Step => ({
  kind: 'signup',
  ticket: value,
  expiresAt,
})

export const codeStep = (email: string, via: 'form' | 'google'): Step => ({
  kind: 'code',
  email,
  via,
  mailedAt: appNow().getTime(),
})

export const linkStep = (ticket: string): Step => ({
  kind: 'link',
  ticket,
  expiresAt: appNow().getTime() + GOOGLE_LINK_TICKET_TTL_SEC * 1000,
})

/** What the service would say of the step's ticket once its time is over. */
export const ticketExpired = (step: 'link' | 'signup'): ApiError =>
  new ApiError(step === 'link' ? 'google_link_ticket_invalid' : 'google_signup_ticket_invalid', 401)

export const isRefusal = (error: unknown, ...codes: ApiError['code'][]): boolean =>
  error instanceof ApiError && codes.includes(error.code)

/** What went wrong, and at which step. */
export type Failure = { at: Step['kind']; error: unknown }

export function failureText({ at, error }: Failure, t: Translate): string {
  if (at === 'link' && isRefusal(error, 'invalid_credentials')) {
    return t('auth.google.linkWrongPassword')
  }
  if (at === 'signup' && isRefusal(error, 'server')) return t('auth.google.signupFailed')
  return authErrorText(error, t)
}
