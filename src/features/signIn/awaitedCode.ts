import { fieldOf } from '@/core'
import { appNow } from '@/i18n'
import { readJson } from '@/platform/readJson'
import { createTabStore } from '@/platform/tabStore'
import { isAuthenticated } from '@/services'
import type { SignInMode } from './credentials'
import type { Step } from './steps'

type CodeStep = Extract<Step, { kind: 'code' }>

/** The service doesn't tell how long a mailed code is good; after an hour nobody waits for one. */
const LIFETIME_MS = 60 * 60_000

/**
 * The form that waits for a mailed code. Phones short of memory drop the page while its user looks
 * for the mail, so the tab remembers it; a password stays out of this.
 */
const awaited = createTabStore<CodeStep & { mode: SignInMode }>(
  'kavro.awaited-code',
  (text) => {
    const kept = readJson(text)
    const [email, mailedAt] = [fieldOf(kept, 'email'), fieldOf(kept, 'mailedAt')]
    if (typeof email !== 'string' || typeof mailedAt !== 'number') return null
    return {
      kind: 'code',
      email,
      mailedAt,
      via: fieldOf(kept, 'via') === 'google' ? 'google' : 'form',
      mode: fieldOf(kept, 'mode') === 'login' ? 'login' : 'register',
    }
  },
  JSON.stringify,
)

/** Keeps the step of the form in front, if it waits for a code, and forgets any other. */
export const keepCodeStep = (mode: SignInMode, step: Step): void =>
  awaited.set(step.kind === 'code' ? { ...step, mode } : null)

export const forgetCodeStep = (): void => awaited.set(null)

/** Where a form goes on that was left for the mail; null when it starts anew. */
export function keptCodeStep(mode: SignInMode): CodeStep | null {
  const kept = awaited.get()
  if (kept?.mode !== mode || isAuthenticated()) return null
  const age = appNow().getTime() - kept.mailedAt
  return age < LIFETIME_MS ? kept : null
}
