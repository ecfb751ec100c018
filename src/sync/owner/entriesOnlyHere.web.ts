import { keepSiteData } from '@/data/database'
import { localOwner } from '@/data/owner/owner'
import { OWNED_TABLES } from '@/data/schema/tableGroups'
import { errorName } from '@/platform/errorText'
import { createStore, type ReadonlyStore } from '@/platform/store'
import { currentSession } from '@/services'
import { watchTables } from '../connection/connectionWatches'
import { localDataForRegistration } from './signIn'

const found = createStore<boolean | null>(null)

export const entriesOnlyHere: ReadonlyStore<boolean | null> = found

export function watchEntries(): () => void {
  const ends = [
    // Once there are some, only another owner or an account changes that.
    watchTables(OWNED_TABLES, 500, () => found.get() || look()),
    localOwner.subscribe(look),
    currentSession.subscribe(look),
  ]
  void look()
  return () => {
    for (const end of ends) end()
  }
}

async function look(): Promise<void> {
  try {
    const { hasLocalData } = await localDataForRegistration()
    found.set(hasLocalData)
    if (hasLocalData) await keepSiteData()
  } catch (error) {
    console.warn('[db] записи без аккаунта не найдены', errorName(error))
  }
}
