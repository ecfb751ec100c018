// By their names, so that the database can begin to open before the query builder is loaded.
export { NoPlaceError } from './browserPlace'
export {
  betweenWrites,
  clearLocalDatabase,
  databaseInstance,
  ensureDatabaseReady,
  moveDatabaseTo,
  powerSync,
  unopenedDatabase,
  wipeFailed,
} from './device'
export { fileOutOfReach, fileReopened } from './fileReach'
export { db, repeatedQuery } from './queries'
export type { KavroPowerSyncDatabase } from './sdkWorkarounds'
export { isDiskFull, keepSiteData, siteDataCleared } from './siteData'
