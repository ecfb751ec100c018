import { API_PATHS } from '@/core'
import { refusalByStatus } from '../request/apiError'
import {
  cookieLogoutOwed,
  setCookieLogoutOwed,
  setSignedOutIntent,
  setSigningOutInThisTab,
} from '../web/browserState'
import { webLogoutRequest } from '../web/cookieTransport'
import { withRefreshLock } from '../web/locks'
import { logoutReachedServer } from './pendingLogout'
import { isAuthenticated } from './session'

/*
 * Only the service can take a browser's cookie back. From the first try on no start signs in by it,
 * and until the service has confirmed the logout, it is owed.
 */

/** Has the service take the cookie back; throws when it didn't. The page's session stays. */
export async function logOutCookie(): Promise<void> {
  setSignedOutIntent()
  setCookieLogoutOwed(true)
  setSigningOutInThisTab(true)
  try {
    const response = await webLogoutRequest()
    if (!logoutReachedServer(response.status)) throw refusalByStatus(API_PATHS.webLogout, response)
    setCookieLogoutOwed(false)
  } finally {
    setSigningOutInThisTab(false)
  }
}

/** Tries an owed logout again. A page that has stayed signed in until then loads anew. */
export async function retryCookieLogout(): Promise<void> {
  if (!cookieLogoutOwed()) return
  await withRefreshLock(async () => {
    // A sign-in that came first has brought another cookie.
    if (!cookieLogoutOwed()) return
    const { status } = await webLogoutRequest()
    if (!logoutReachedServer(status)) return
    setCookieLogoutOwed(false)
    if (isAuthenticated()) globalThis.location.reload()
  })
}
