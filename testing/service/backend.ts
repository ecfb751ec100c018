import { type Accounts, createAccounts } from './accounts'
import { checkBrowser } from './browser'
import { type Endpoints, endpointsFor } from './endpoints'
import { createFaults, type Faults } from './faults'
import { createGoogle, type Google } from './google'
import { createMailbox, type Mail, type Mailbox } from './mailbox'
import { createRows, type Rows } from './rows'
import { createSessions, type Session, type Sessions } from './sessions'

export type ServiceSettings = {
  /** 0 takes a free one. */
  port: number
  /** The one page that may call from a browser; mailed links lead there. */
  webOrigin: string
  accessTokenMs: number
  /** Days of exchange rates that the sync stream delivers. */
  rateDays: number
  googleEnabled: boolean
  /** Hears of each mail as it is sent. */
  onMail: (mail: Mail) => void
}

/** What the files of the service share: its memory, and the two kinds of callers. */
export type Backend = {
  settings: ServiceSettings
  rows: Rows
  accounts: Accounts
  sessions: Sessions
  google: Google
  mails: Mailbox
  faults: Faults
  anyone: Endpoints<void>
  signedIn: Endpoints<Session>
}

export function createBackend(settings: ServiceSettings): Backend {
  const rows = createRows()
  const sessions = createSessions(settings.accessTokenMs)
  return {
    settings,
    rows,
    sessions,
    accounts: createAccounts(rows),
    google: createGoogle(),
    mails: createMailbox(settings.onMail),
    faults: createFaults(),
    anyone: endpointsFor(checkBrowser),
    signedIn: endpointsFor((call) => {
      checkBrowser(call)
      return sessions.callerOf(call)
    }),
  }
}
