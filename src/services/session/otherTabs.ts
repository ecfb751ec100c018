import { platformName } from '@/platform/device'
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
  subscribeSignOutElsewhere(() => {
    if (signingOutInThisTab() || !isAuthenticated()) return
    void clearSession().then(reload)
  })
}

/** Calls back when the user signs out in another tab. */
export function subscribeSignOutElsewhere(callback: () => void): void {
  if (platformName !== 'web') return
  // The browser tells only the other tabs of a change.
  globalThis.window?.addEventListener('storage', ({ key, newValue }) => {
    if (key === SIGNED_OUT_INTENT_KEY && newValue !== null) callback()
  })
}
