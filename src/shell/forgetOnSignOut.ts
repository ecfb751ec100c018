import {
  currentSession,
  isAuthenticated,
  signedOutNotice,
  subscribeSignOutElsewhere,
} from '@/services'

/**
 * Runs when the user signs out, for what the next user must not find. A session that the service has
 * ended is taken up again, and what it was about with it.
 */
export function forgetOnSignOut(forget: () => void): void {
  let signedIn = isAuthenticated()
  currentSession.subscribe(() => {
    const wasSignedIn = signedIn
    signedIn = isAuthenticated()
    if (wasSignedIn && !signedIn && !signedOutNotice.get()) forget()
  })
  // A tab that waits behind the other one has no session to lose.
  subscribeSignOutElsewhere(forget)
}
