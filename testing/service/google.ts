import { randomBytes } from 'node:crypto'
import { GOOGLE_AUTH_ERROR_STATUS, GOOGLE_NONCE_TTL_SEC, type GoogleAuthErrorCode } from '@/core'
import { refuse } from './endpoints'

/** What a Google ID token says of its holder. */
export type GoogleUser = {
  subject: string
  email: string
  emailVerified: boolean
  hostedDomain: string | null
}

export type GoogleProof = { idToken: string; nonce: string }
export type NoncePurpose = 'signin' | 'reauth'

export const refuseGoogle = (code: GoogleAuthErrorCode, details?: object): never =>
  refuse(GOOGLE_AUTH_ERROR_STATUS[code], code, details)

export type Google = ReturnType<typeof createGoogle>

/** A pretended Google: it makes ID tokens for whomever a test names, and reads them again. */
export function createGoogle() {
  const tokens = new Map<string, { user: GoogleUser; nonce: string }>()
  const nonces = new Map<string, { purpose: NoncePurpose; expiresMs: number }>()
  const tickets = createTickets()

  return {
    tickets,

    issueToken(user: GoogleUser, nonce: string): string {
      const token = randomText()
      tokens.set(token, { user, nonce })
      return token
    },

    issueNonce(purpose: NoncePurpose): string {
      const nonce = randomText()
      nonces.set(nonce, { purpose, expiresMs: Date.now() + GOOGLE_NONCE_TTL_SEC * 1000 })
      return nonce
    },

    /** Who signed in at Google for this nonce; `invalid` names the refusal of a wrong token. */
    userOf(
      { idToken, nonce }: GoogleProof,
      purpose: NoncePurpose,
      invalid: GoogleAuthErrorCode,
    ): GoogleUser {
      const issued = nonces.get(nonce)
      nonces.delete(nonce)
      if (issued?.purpose !== purpose || issued.expiresMs <= Date.now()) {
        return refuseGoogle('google_nonce_expired')
      }
      const token = tokens.get(idToken)
      return token?.nonce === nonce ? token.user : refuseGoogle(invalid)
    },
  }
}

/** Lets a Google user go on with a further step without signing in at Google again. */
function createTickets() {
  const users = new Map<string, GoogleUser>()
  return {
    issue(user: GoogleUser): string {
      const ticket = randomText()
      users.set(ticket, user)
      return ticket
    },
    userOf: (ticket: string): GoogleUser | undefined => users.get(ticket),
    spend: (ticket: string): boolean => users.delete(ticket),
  }
}

const randomText = (): string => randomBytes(24).toString('base64url')
