import { randomInt } from 'node:crypto'
import {
  EMAIL_VERIFICATION_MAX_ATTEMPTS,
  normalizeRegistrationCode,
  REGISTRATION_CODE_LENGTH,
} from '@/core'

/** A mail that the real service would send, reduced to what its reader acts on. */
export type Mail = {
  to: string
  kind: 'registration' | 'already-registered' | 'google' | 'verification' | 'reset' | 'report'
  code?: string
  link?: string
}

/** All mails since the service started. */
export type Mailbox = {
  send(mail: Mail): void
  /** What an address got, the latest last. */
  of(address: string): Mail[]
}

export function createMailbox(onMail: (mail: Mail) => void): Mailbox {
  const sent: Mail[] = []
  return {
    send(mail) {
      sent.push(mail)
      onMail(mail)
    },
    of: (address) => sent.filter(({ to }) => to === address),
  }
}

export type MailedCodes<Order> = ReturnType<typeof createMailedCodes<Order>>

/** Codes of one kind, each of which confirms an order; an address has one at a time. */
export function createMailedCodes<Order>(mails: Mailbox, kind: Mail['kind']) {
  const pending = new Map<string, { order: Order; code: string; triesLeft: number }>()

  const codes = {
    send(to: string, order: Order): void {
      const code = String(randomInt(10 ** REGISTRATION_CODE_LENGTH))
      const padded = code.padStart(REGISTRATION_CODE_LENGTH, '0')
      pending.set(to, { order, code: padded, triesLeft: EMAIL_VERIFICATION_MAX_ATTEMPTS })
      mails.send({ to, kind, code: padded })
    },

    /** A new code for the same order, if there is one. */
    resend(to: string): void {
      const waiting = pending.get(to)
      if (waiting) codes.send(to, waiting.order)
    },

    /** What the right code confirms; after too many wrong ones it is void. */
    redeem(to: string, typed: string): { order: Order } | { triesLeft: number } {
      const waiting = pending.get(to)
      if (!waiting) return { triesLeft: 0 }
      if (normalizeRegistrationCode(typed) !== waiting.code) {
        waiting.triesLeft -= 1
        if (waiting.triesLeft === 0) pending.delete(to)
        return { triesLeft: waiting.triesLeft }
      }
      pending.delete(to)
      return { order: waiting.order }
    },
  }
  return codes
}
