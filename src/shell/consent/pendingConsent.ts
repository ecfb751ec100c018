import { OAUTH_CONSENT_ROUTE } from '@/core'
import { platformName } from '@/platform/device'
import { createTabStore } from '@/platform/tabStore'
import { forgetOnSignOut } from '../forgetOnSignOut'
import { type AskedConsent, readConsentLink } from './consentLink'

/** What an assistant has sent the user here for, until it is answered; only browsers are asked. */
export const pendingConsent = createTabStore<AskedConsent>(
  'kavro.oauth.request',
  (request) => ({ kind: 'request', request }),
  (asked) => (asked.kind === 'request' ? asked.request : null),
)
export const forgetConsent = () => pendingConsent.set(null)

const page = platformName === 'web' ? globalThis.window : undefined

/** Takes the request out of the address: neither the bar nor the history keeps it. */
function readAddress({ location, history }: Window): void {
  const asked = readConsentLink(location.pathname, location.hash)
  if (!asked) return
  history.replaceState(history.state, '', OAUTH_CONSENT_ROUTE)
  pendingConsent.set(asked)
}

if (page) {
  readAddress(page)
  // A link opened where the last one was changes the page's address without loading it.
  page.addEventListener('popstate', () => readAddress(page))
}
forgetOnSignOut(forgetConsent)
