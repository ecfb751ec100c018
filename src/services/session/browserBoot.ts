import { isAccountDeletedBody, isClientOutdatedBody, webRefreshResultResponseSchema } from '@/core'
import { forgetOwnerNotes } from '@/platform/ownerNotes'
import { sleep } from '@/platform/patience'
import { markClientOutdated } from '../request/clientOutdated'
import type { RawResponse } from '../request/rawFetch'
import { settleTelemetrySession } from '../telemetry/controller'
import {
  clearOwnerData,
  dbFileClean,
  knownUser,
  markDbFileClean,
  noRemember,
  noteUser,
  readDbOwner,
  signedOutIntent,
  writeDbOwner,
} from '../web/browserState'
import { webRefreshRequest } from '../web/cookieTransport'
import { showAccountDeletedNotice } from './accountDeletedNotice'
import { leaveToRenewal } from './refresh'
import { type AuthSession, resumeSession, setSession } from './session'
import { dismissSignedOutNotice, markSignedOut } from './signedOutNotice'

/** How long a start that could go on by itself waits for the service. */
const PATIENCE_MS = 3000

/** The service couldn't tell whether this browser is signed in. */
export class WebOfflineError extends Error {
  override readonly name = 'WebOfflineError'

  constructor() {
    super('web boot: refresh did not reach the server')
  }
}

/** What the sign-in cookie turned out to be worth. */
export type CookieRefresh =
  { kind: 'ok'; session: AuthSession } | { kind: 'expired' | 'deleted' } | NoAnswer

/** `late`: the answer may still come. */
type NoAnswer = { kind: 'offline'; late?: Promise<RawResponse> }

/** `wipe`: the browser's database may hold somebody else's data and has to go. */
type WebBootDecision =
  | { kind: 'restored'; session: AuthSession; wipe: boolean }
  | { kind: 'signed-out'; wipe: boolean; notice: boolean; deleted?: true }
  | NoAnswer

/** What the boot needs of the browser's database while nobody uses it. */
export type WebDbHolder = {
  /** Runs the work while no tab has the database open. */
  exclusive(work: () => Promise<void>): Promise<void>
  deleteFile(): Promise<void>
}

/** Decides whether a tab starts signed in, signed out or not at all. */
export async function decideWebBoot(
  intent: boolean,
  owner: string | null,
  notRemembered: boolean,
  clean: boolean,
  refresh: () => Promise<CookieRefresh>,
): Promise<WebBootDecision> {
  const unknownData = owner === null && !clean
  if (intent) return { kind: 'signed-out', wipe: unknownData, notice: false }

  const answer = await refresh()
  switch (answer.kind) {
    case 'offline':
      return answer
    case 'ok':
      return {
        kind: 'restored',
        session: answer.session,
        wipe: owner !== answer.session.userId,
      }
    case 'deleted':
      return { kind: 'signed-out', wipe: !clean, notice: false, deleted: true }
    case 'expired':
      if (owner === null) return { kind: 'signed-out', wipe: unknownData, notice: false }
      return { kind: 'signed-out', wipe: notRemembered, notice: !notRemembered }
  }
}

/**
 * Settles who is signed in at a tab's start, before the database opens, and deletes a database that
 * may hold another user's data. Offline it deletes nothing, and goes on with the user it knows; when
 * it knows none, it fails with `WebOfflineError`.
 */
export async function restoreWebSession(holder: WebDbHolder): Promise<void> {
  const decision = await decideWebBoot(
    signedOutIntent(),
    readDbOwner(),
    noRemember(),
    dbFileClean(),
    refreshFromCookie,
  )
  if (decision.kind === 'offline') return goOnUnanswered(decision)

  if (decision.kind === 'restored') {
    const { userId } = decision.session
    if (decision.wipe) await wipeFor(userId, holder)
    writeDbOwner(userId)
    await setSession(decision.session)
    settleTelemetrySession(false)
    return
  }

  noteUser(null)
  if (decision.wipe) await wipeFor(null, holder)
  settleTelemetrySession(true)
  if (decision.notice) markSignedOut()
  else if (decision.wipe) dismissSignedOutNotice()
  if (decision.deleted) showAccountDeletedNotice()
}

/** Goes on like a tab that was open before: its first call renews the token or ends the session. */
function goOnUnanswered({ late }: NoAnswer): void {
  const user = knownUser()
  if (!user) throw new WebOfflineError()
  resumeSession({ ...user, accessToken: '' })
  if (late) leaveToRenewal(late)
  settleTelemetrySession(false)
}

async function refreshFromCookie(): Promise<CookieRefresh> {
  const refresh = webRefreshRequest()
  const answer = await (knownUser() ? Promise.race([refresh, sleep(PATIENCE_MS)]) : refresh)
  if (!answer) return { kind: 'offline', late: refresh }
  const { status, ok, body } = answer
  if (status === 401) return { kind: isAccountDeletedBody(body) ? 'deleted' : 'expired' }
  if (!ok) {
    // The start may stop here, and nobody else would tell the user to reload into a newer build.
    if (status === 426 && isClientOutdatedBody(body)) markClientOutdated()
    return { kind: 'offline' }
  }
  const { user, accessToken } = webRefreshResultResponseSchema.parse(body)
  return { kind: 'ok', session: { userId: user.id, email: user.email, accessToken } }
}

/** Leaves an empty database to `userId`, or to nobody. */
function wipeFor(userId: string | null, holder: WebDbHolder): Promise<void> {
  return holder.exclusive(async () => {
    // Another tab, started at the same time, may have done it while this one waited.
    const done = userId === null ? dbFileClean() : readDbOwner() === userId
    if (done) return
    clearOwnerData()
    await forgetOwnerNotes()
    await holder.deleteFile()
    if (userId === null) markDbFileClean()
    else writeDbOwner(userId)
  })
}
