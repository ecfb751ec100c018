import { consentLinkOf } from './consent/consentLink'
import { pendingConsent } from './consent/pendingConsent'
import { JOIN_ROUTE } from './joinLink/joinLink'
import { pendingJoin } from './joinLink/pendingJoin'

/** Where the app goes on after a sign-in that loads a new page: where a link has led the user. */
export function pathAfterSignIn(): string {
  const consent = pendingConsent.get()
  if (consent?.kind === 'request') return consentLinkOf(consent.request)
  return pendingJoin.get() ? JOIN_ROUTE : '/'
}
