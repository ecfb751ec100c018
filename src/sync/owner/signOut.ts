import { inOnePiece } from '@/platform/inOnePiece'
import { createPromiseChain } from '@/platform/promiseChain'
import { isAuthenticated, isWebTransport, logout, signOutOfGoogle } from '@/services'
import { clearDevicePush, releasePushDevice } from '@/services/push'
import { track } from '@/services/telemetry'
import { stopSync } from '../connection/start'
import { endBrowserSession } from './browserSession'
import { stopAwaitingAccount } from './localSetup'

/** Sign-ins and the ends of sign-outs settle one after the other whose data the device holds. */
export const oneOwnerAtATime = createPromiseChain()

/** Signs the user out; a phone keeps their data for the next sign-in, a browser erases it. */
export async function signOut(): Promise<void> {
  track('auth_signed_out', {})
  if (isWebTransport()) return inOnePiece(endBrowserSession)
  await releasePushDevice()
  await logout()
  for (const step of [stopSync, clearDevicePush, signOutOfGoogle, goOnAlone]) {
    // Each may take seconds, and from here on the device is whoever's signs in.
    if (isAuthenticated()) return
    await step()
  }
}

const goOnAlone = (): Promise<void> =>
  oneOwnerAtATime(async () => {
    if (!isAuthenticated()) await stopAwaitingAccount()
  })
