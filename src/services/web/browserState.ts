import { storageAccess } from '@/platform/pageStorage'
import { parseUser, type SessionUser, serializeUser } from '../request/tokenStore'

/*
 * What this browser remembers about whose data its database holds. Every value also lives in
 * memory, for a browser without storage, or one that refuses it.
 */

const DB_OWNER = 'kavro.account.web_db_owner'
const KNOWN_USER = 'kavro.account.web_user'
const DB_FILE_CLEAN = 'kavro.web.db-file-clean'
export const SIGNED_OUT_INTENT_KEY = 'kavro.signed-out-intent'
const LOGOUT_OWED = 'kavro.web.logout-owed'
const NO_REMEMBER = 'kavro.web.no-remember'

/** What must go with the data of its owner, besides `ownerNotes`; older versions listed no notes. */
const OWNER_PREFIXES = [
  'kavro.account.',
  'kavro.agreement.',
  'kavro.migration.',
  'kavro.scope.',
  'kavro.space-unsent.',
]

const onStorage = storageAccess(() => globalThis.localStorage)
const mirror = new Map<string, string>()
let signingOut = false

/** Whose data the browser's database holds. */
export const readDbOwner = (): string | null => read(DB_OWNER) || null

export function writeDbOwner(userId: string): void {
  write(DB_OWNER, userId)
  write(DB_FILE_CLEAN, null)
}

/** From here on, a start deletes the database as nobody's. */
export const forgetDbOwner = (): void => write(DB_OWNER, null)

/**
 * Who was signed in when the service last said so, if the database is theirs. A start that gets no
 * answer goes on with them.
 */
export function knownUser(): SessionUser | null {
  const user = parseUser(read(KNOWN_USER))
  return user?.userId === readDbOwner() ? user : null
}

/** Notes who is signed in, or that nobody is; whoever isn't to be remembered counts as nobody. */
export function noteUser(user: SessionUser | null): void {
  const isKnown = user !== null && user.userId === readDbOwner() && !noRemember()
  write(KNOWN_USER, isKnown ? serializeUser(user) : null)
}

/** Whether the database file is known to be deleted and to hold nobody's data. */
export const dbFileClean = (): boolean => read(DB_FILE_CLEAN) === '1'
export const markDbFileClean = (): void => write(DB_FILE_CLEAN, '1')

/** Whether the user signed out in this browser, so that no start asks the cookie. */
export const signedOutIntent = (): boolean => read(SIGNED_OUT_INTENT_KEY) === '1'

export function setSignedOutIntent(): void {
  write(SIGNED_OUT_INTENT_KEY, '1')
  noteUser(null)
}

export const clearSignedOutIntent = (): void => write(SIGNED_OUT_INTENT_KEY, null)

/** Whether the service has yet to hear that the browser's cookie is logged out. */
export const cookieLogoutOwed = (): boolean => read(LOGOUT_OWED) === '1'
export const setCookieLogoutOwed = (on: boolean): void => write(LOGOUT_OWED, on ? '1' : null)

/** Whether the user signed in without asking to be remembered. */
export const noRemember = (): boolean => read(NO_REMEMBER) === '1'
export const setNoRemember = (on: boolean): void => write(NO_REMEMBER, on ? '1' : null)

/** Whether this very tab is logging out. */
export const signingOutInThisTab = (): boolean => signingOut

export function setSigningOutInThisTab(on: boolean): void {
  signingOut = on
}

/** Forgets whatever was noted for the database's owner. */
export function clearOwnerData(): void {
  const isOwners = (key: string) => OWNER_PREFIXES.some((prefix) => key.startsWith(prefix))
  for (const key of [...mirror.keys()].filter(isOwners)) mirror.delete(key)
  onStorage((storage) => {
    // Removing shifts the positions, so the keys are collected first.
    const keys = Array.from({ length: storage.length }, (_, at) => storage.key(at) ?? '')
    for (const key of keys.filter(isOwners)) storage.removeItem(key)
  })
}

function read(key: string): string | null {
  const answer = onStorage((storage) => ({ text: storage.getItem(key) }))
  return answer ? answer.text : (mirror.get(key) ?? null)
}

function write(key: string, value: string | null): void {
  if (value === null) mirror.delete(key)
  else mirror.set(key, value)
  onStorage((storage) => (value === null ? storage.removeItem(key) : storage.setItem(key, value)))
}
