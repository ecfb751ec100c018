import { currentSession, isAuthenticated } from '@/services'

/** Runs when the user signs out or is signed out, for what the next user must not find. */
export function forgetOnSignOut(forget: () => void): void {
  let signedIn = isAuthenticated()
  currentSession.subscribe(() => {
    const wasSignedIn = signedIn
    signedIn = isAuthenticated()
    if (wasSignedIn && !signedIn) forget()
  })
}
