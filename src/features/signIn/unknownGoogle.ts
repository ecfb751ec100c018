import { GOOGLE_SIGNUP_TICKET_TTL_SEC } from '@/core'
import { appNow } from '@/i18n'

/** With it, a Google user whom nobody knows yet can create an account for some minutes. */
export type SignupTicket = { value: string; expiresAt: number }

/** Ends a little before the service's own time does, since the ticket still has to get there. */
const LIFETIME_MS = (GOOGLE_SIGNUP_TICKET_TTL_SEC - 30) * 1000

export const signupTicket = (value: string): SignupTicket => ({
  value,
  expiresAt: appNow().getTime() + LIFETIME_MS,
})

/** What the login screen leaves to the registration screen that takes its place. */
let found: { ticket: SignupTicket | null } | null = null

export function noteUnknownGoogle(ticket: SignupTicket | null): void {
  found = { ticket }
}

/** Null when nobody came with an unknown Google account; the ticket is null when it ran out. */
export function unknownGoogle(): { ticket: SignupTicket | null } | null {
  const runs = found?.ticket && found.ticket.expiresAt > appNow().getTime()
  return runs ? found : found && { ticket: null }
}

export function forgetUnknownGoogle(): void {
  found = null
}
