import { isAuthenticated, subscribeSession } from '@/services'

/** Runs when the user signs out or is signed out, for what the next user must not find. */
export function forgetOnSignOut(forget: () => void): void {
  let signedIn = isAuthenticated()
  subscribeSession((session) => {
    if (signedIn && !session) forget()
    signedIn = session !== null
  })
}
