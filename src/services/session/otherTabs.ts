import { noteUser, SIGNED_OUT_INTENT_KEY, signingOutInThisTab } from '../web/browserState'
import { subscribeForeignRefresh } from './refresh'
import { clearSession, isAuthenticated } from './session'

/**
 * Keeps this tab in step with the browser's one sign-in cookie. When another tab signed out, or
 * signed in as somebody else, the page loads anew and its start settles whose data it may show.
 */
export function followOtherTabs(reload = () => globalThis.location.reload()): void {
  subscribeForeignRefresh(() => {
    // Or the start would go on with this user once more if the service didn't answer it.
    noteUser(null)
    reload()
  })
  // The browser tells only the other tabs of a change.
  globalThis.window?.addEventListener('storage', ({ key, newValue }) => {
    const signedOutElsewhere = key === SIGNED_OUT_INTENT_KEY && newValue !== null
    if (!signedOutElsewhere || signingOutInThisTab() || !isAuthenticated()) return
    void clearSession().then(reload)
  })
}
