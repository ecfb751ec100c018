import { isWebTransport, logout, signOutOfGoogle } from '@/services'
import { clearDevicePush, releasePushDevice } from '@/services/push'
import { track } from '@/services/telemetry'
import { stopSync } from '../connection/start'
import { endBrowserSession } from './browserSession'
import { stopAwaitingAccount } from './localSetup'

/** Signs the user out; a phone keeps their data for the next sign-in, a browser erases it. */
export async function signOut(): Promise<void> {
  track('auth_signed_out', {})
  if (isWebTransport()) return endBrowserSession()
  await releasePushDevice()
  await logout()
  await stopSync()
  await clearDevicePush()
  await signOutOfGoogle()
  await stopAwaitingAccount()
}
