import { findOrCreateCurrentMonthlyPeriod } from '@/data/access/budget'
import { getUserSettings } from '@/data/access/settings'
import { powerSync } from '@/data/database'
import { localOwner } from '@/data/owner/owner'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { seedIfEmpty } from '@/data/seeding/seed'
import { appNow } from '@/i18n'

/**
 * Lets the owner begin anew once an erasure of their personal data has reached this device: without
 * a group, no account could be created. Before the account's data is here, nothing is missing yet.
 */
export async function seedAfterErasure(): Promise<void> {
  if (localOwner.get() === null || !powerSync.currentStatus.hasSynced) return
  try {
    const settings = await getUserSettings()
    if (!settings || settings.personalEpoch === 0) return
    if (await seedIfEmpty()) await findOrCreateCurrentMonthlyPeriod(appNow(), PERSONAL_SCOPE)
  } catch (error) {
    console.error('[sync] досев после очистки личных данных не выполнен', error)
  }
}
