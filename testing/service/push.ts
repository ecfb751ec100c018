/*
 * Stores where a device can be reached by push and which pushes are wanted; nothing is sent from
 * here. The token belongs to the session and the preferences to the account, so sessions of one
 * account differ in token but share preferences.
 */
import {
  API_PATHS,
  emptyBodySchema,
  pushPreferencesResponseSchema,
  pushPreferencesSchema,
  registerPushDeviceSchema,
} from '@/core'
import type { Backend } from './backend'
import { DONE, type Route } from './endpoints'

/** Where pushes would go, and which ones are wanted. */
export function pushRoutes({ signedIn }: Backend): Route[] {
  return [
    signedIn('PUT', API_PATHS.pushDevice, {
      takes: registerPushDeviceSchema,
      gives: DONE,
      does({ token }, session) {
        // Replaces an earlier token, so a session has one at most.
        session.pushToken = token
      },
    }),
    signedIn('DELETE', API_PATHS.pushDevice, {
      takes: emptyBodySchema,
      gives: DONE,
      does(_, session) {
        session.pushToken = null
      },
    }),
    signedIn('GET', API_PATHS.pushPreferences, {
      takes: emptyBodySchema,
      gives: pushPreferencesResponseSchema,
      does: (_, { account }) => account.pushPreferences,
    }),
    signedIn('PUT', API_PATHS.pushPreferences, {
      takes: pushPreferencesSchema,
      gives: pushPreferencesResponseSchema,
      does(preferences, { account }) {
        // Replaces the whole set and does not merge it with the old one.
        account.pushPreferences = preferences
        return preferences
      },
    }),
  ]
}
