import { createStore, type Store } from '@/platform/store'

/*
 * Two mailed links open a page of their own instead of the app. Only browsers know them: on a phone
 * the same addresses lead home.
 */

export type StandalonePage = 'reset-password' | 'report-unsubscribe'

/** Where a standalone page may lead. */
export type StandaloneExit = 'login' | 'forgot' | 'methods' | 'home'

/** The standalone page at the current address, if it is one. */
export const standalonePage = (): StandalonePage | null => null

/** The secret that the page's link carried, until it has served its turn. */
export const pageToken: Store<string | null> = createStore(null)

/** Opens the app at another place. */
export function leaveStandalone(_to: StandaloneExit): void {}
