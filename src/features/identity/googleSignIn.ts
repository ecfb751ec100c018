import type { PlainMessageKey } from '@/i18n'
import {
  GOOGLE_WEB_CLIENT_ID,
  type GoogleFailure,
  googleProviderSupported,
  useGoogleServerEnabled,
} from '@/services'
import { googleHiddenInInstalledIos } from '@/shell/dock/installOffer'

/**
 * Whether Google can be used here, or why not: the service doesn't offer it (or hasn't said so yet),
 * this build can't do it, or the user has to leave the Home Screen app for Safari.
 */
type GoogleSignIn = 'ready' | 'not-offered' | 'unsupported' | 'only-in-safari'

export function useGoogleSignIn(): GoogleSignIn {
  const supported = googleProviderSupported()
  const offered = useGoogleServerEnabled(supported)
  if (supported) return offered ? 'ready' : 'not-offered'
  return GOOGLE_WEB_CLIENT_ID && googleHiddenInInstalledIos() ? 'only-in-safari' : 'unsupported'
}

/** What the user reads when Google gave no answer; a second press during the first needs no text. */
export const GOOGLE_FAILURE_TEXTS: Record<
  Exclude<GoogleFailure, 'in-progress'>,
  PlainMessageKey
> = {
  'play-services': 'auth.google.playServices',
  network: 'auth.google.network',
  'server-network': 'auth.google.serverNetwork',
  'no-account': 'auth.google.noAccount',
  'rate-limited': 'auth.google.rateLimited',
  server: 'auth.google.server',
  unavailable: 'auth.google.unavailable',
  failed: 'auth.google.unavailable',
}
