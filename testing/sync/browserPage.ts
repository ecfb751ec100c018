import { unopenedDatabase } from '@/data/database'
import * as telemetry from '@/services/telemetry'
import * as services from '../service/wholeClient'
import { commands } from './commands'

/** The start's first step alone, which any number of tabs may take; gives who is signed in. */
async function startSession(): Promise<string | null> {
  await services.settleBrowserSession(unopenedDatabase)
  await services.initAuth()
  return services.currentSession.get()?.email ?? null
}

const pageCommands = {
  ...services,
  ...telemetry,
  ...commands,
  startSession,
  signedOutNoticeShown: services.signedOutNotice.get,
  accountDeletedNoticeShown: services.accountDeletedNotice.get,
}
export type PageCommands = typeof pageCommands

// The whole app but its screens, for tests that drive it from outside the page.
Object.assign(globalThis, pageCommands)
