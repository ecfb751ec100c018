import { clearLocalDatabase, wipeFailed } from '@/data/database'
import { createStore, type ReadonlyStore } from '@/platform/store'
import { isWebTransport } from '@/services'
import { clearOwnerData, clearSignedOutIntent } from '@/services/web/browserState'

const ending = createStore(false)

export const applyLocalDbPolicyOnBoot = async (
  hasSession: boolean,
): Promise<'continue' | 'signed-out'> =>
  isWebTransport() && !hasSession ? 'signed-out' : 'continue'

export const sessionEnding: ReadonlyStore<boolean> = ending

export async function eraseBrowserData(): Promise<void> {
  // What one page could not erase, the next deletes before it opens anything.
  if (isWebTransport() && !wipeFailed.get()) await eraseData()
  globalThis.location.reload()
}

async function eraseData(): Promise<void> {
  ending.set(true)
  try {
    forgetBrowserOwner()
    await clearLocalDatabase()
  } catch (error) {
    ending.set(false)
    throw error
  }
}

export function forgetBrowserOwner(): void {
  if (isWebTransport()) clearOwnerData()
}

export function reloadAfterSignIn(path: string): void {
  clearSignedOutIntent()
  globalThis.location.replace(path)
}
