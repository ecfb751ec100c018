import { File, Paths } from 'expo-file-system'
import { deleteItemAsync, getItemAsync } from 'expo-secure-store'
import { Platform } from 'react-native'

/** What phones store under fixed names. */
const KEYS = [
  'kavro.auth.access',
  'kavro.auth.refresh',
  'kavro.auth.user',
  'kavro.auth.rotation-attempt',
  'kavro.auth.pending-logout',
  'kavro.account.bound_user_id',
  'kavro.account.wipe_pending',
  'kavro.account-deleted',
  'kavro.account-deleted-language',
  'kavro.migration.intent',
  'kavro.signed-out-intent',
  'kavro.signed-out-notice',
  'kavro.scope.active',
  'kavro.fx.history-cache-version',
  'kavro.theme-preference',
  'kavro.crash-reports-consent',
  'kavro.usage-stats-consent',
  'kavro.push.device-owner',
  'kavro.push-offer-declined.security',
  'kavro.push-offer-declined.shared',
  'kavro.push-offer-declined.recurring',
]

/** Names those that hold an id: `ownerNotes` keeps the list. */
const LISTED = 'kavro.owner-notes'

/**
 * An iPhone keeps what a deleted app had stored securely: whoever installed the app again would be
 * signed in as its former owner. So its first start clears the store. That is the one without a mark
 * among its files, unless it has data: then it is older than the mark.
 */
export async function forgetFormerInstallation(): Promise<void> {
  if (Platform.OS !== 'ios') return
  const settled = new File(Paths.document, 'installed')
  if (settled.exists) return

  // The start goes on and makes the database, so a clearing that is cut short leaves a mark as well.
  const begun = new File(Paths.document, 'installing')
  const database = new File(Paths.document.parentDirectory, 'Library', 'kavro.db')
  if (begun.exists || !database.exists) {
    begun.create({ overwrite: true })
    const notes = (await getItemAsync(LISTED))?.split(' ') ?? []
    await Promise.all([...KEYS, ...notes].map((key) => deleteItemAsync(key)))
    await deleteItemAsync(LISTED)
  }
  settled.create()
}
