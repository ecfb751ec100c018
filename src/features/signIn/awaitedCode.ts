import { fieldOf } from '@/core'
import { appNow } from '@/i18n'
import { isInstalledPage } from '@/platform/device'
import { readJson } from '@/platform/readJson'
import { createRestartStore } from '@/platform/tabStore'
import { isAuthenticated } from '@/services'
import type { SignInMode } from './credentials'
import type { Step } from './steps'

type CodeStep = Extract<Step, { kind: 'code' }>

/** The service doesn't tell how long a mailed code is good; after an hour nobody waits for one. */
const LIFETIME_MS = 60 * 60_000

/**
 * The form that waits for a mailed code. Phones short of memory drop the page while its user looks
 * for the mail, so the browser remembers it until the form is left; a password stays out of this.
 */
const awaited = createRestartStore<CodeStep & { mode: SignInMode }>(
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

/** Where a form goes on whose page has ended meanwhile; null when it starts anew. */
export function keptCodeStep(mode: SignInMode): CodeStep | null {
  const kept = awaited.get()
  return kept?.mode === mode && !isAuthenticated() && isInTime(kept) ? kept : null
}

const isInTime = ({ mailedAt }: CodeStep): boolean => appNow().getTime() - mailedAt < LIFETIME_MS

/** An installed page always starts at the same address: leads it to the form that it was ended over. */
function returnToForm({ location, history }: Window): void {
  const kept = awaited.get()
  if (!kept || location.pathname !== '/') return
  if (isInTime(kept)) history.replaceState(history.state, '', `/${kept.mode}`)
  else forgetCodeStep()
}

if (isInstalledPage()) returnToForm(window)
