import { consentLinkOf } from './consent/consentLink'
import { pendingConsent } from './consent/pendingConsent'
import { codeInAddress } from './joinLink/codeInAddress'
import { codeFragment, JOIN_ROUTE, readJoinLink } from './joinLink/joinLink'

/** Here an invitation's code is typed. */
const CODE_FORM = '/space/join'

/** The sign-in that stands before a page. Whoever came to type a code is told by an empty one. */
export const signInBefore = (path: string): string =>
  path === CODE_FORM ? `/login#${codeFragment('')}` : '/login'

/** Where the app goes on after a sign-in that loads a new page: where a link has led the user. */
export function pathAfterSignIn(): string {
  const consent = pendingConsent.get()
  if (consent?.kind === 'request') return consentLinkOf(consent.request)
  const invitation = readJoinLink(JOIN_ROUTE + codeInAddress())
  if (!invitation) return '/'
  return invitation.kind === 'code' ? `${JOIN_ROUTE}#${codeFragment(invitation.code)}` : CODE_FORM
}
