import { fieldOf } from '@/core'
import { readJson } from '@/platform/readJson'
import { secureStore } from '@/platform/secureStore'

/** Whose session it is. */
export type SessionUser = { userId: string; email: string }

/** The signed-in user and the tokens that speak for them. */
export type AuthSession = SessionUser & {
  /** Empty until the first renewal when the session goes on without the service's word. */
  accessToken: string
  /** Absent in a browser that keeps it in a cookie out of the page's sight. */
  refreshToken?: string
}

/** Where a session outlives the process. */
export type TokenStore = {
  read(): Promise<AuthSession | null>
  write(session: AuthSession): Promise<void>
  clear(): Promise<void>
}

/** A place for one text. */
type TextSlot = {
  read(): Promise<string | null>
  write(text: string): Promise<void>
  clear(): Promise<void>
}

/** Holds the id of the token rotation under way. */
export type RotationAttemptStore = TextSlot

/** Holds the refresh tokens whose logout the service hasn't confirmed. */
export type PendingLogoutStore = TextSlot

export const TOKEN_STORE_KEYS = {
  access: 'kavro.auth.access',
  refresh: 'kavro.auth.refresh',
  user: 'kavro.auth.user',
} as const

/** The session in the device's secure store. */
export function createSecureTokenStore(): TokenStore {
  const access = secureSlot(TOKEN_STORE_KEYS.access)
  const refresh = secureSlot(TOKEN_STORE_KEYS.refresh)
  const user = secureSlot(TOKEN_STORE_KEYS.user)
  return {
    async read() {
      return assembleSession(
        ...(await Promise.all([access.read(), refresh.read(), user.read()] as const)),
      )
    },
    async write(session) {
      if (!session.refreshToken) throw new Error('native store: session without refresh')
      await user.write(serializeUser(session))
      await refresh.write(session.refreshToken)
      await access.write(session.accessToken)
    },
    async clear() {
      await access.clear()
      await refresh.clear()
      await user.clear()
    },
  }
}

export const createSecureRotationAttemptStore = (): RotationAttemptStore =>
  secureSlot('kavro.auth.rotation-attempt')

export const createSecurePendingLogoutStore = (): PendingLogoutStore =>
  secureSlot('kavro.auth.pending-logout')

/** A session that ends with the process; it takes one without refresh token too. */
export function createMemoryTokenStore(): TokenStore {
  let stored: AuthSession | null = null
  return {
    read: async () => stored,
    async write(session) {
      stored = session
    },
    async clear() {
      stored = null
    },
  }
}

/** The stored text of who is signed in; tokens never enter it. */
export const serializeUser = ({ userId, email }: SessionUser): string =>
  JSON.stringify({ userId, email })

/** Reads that text back; null when it doesn't name a user. */
export function parseUser(text: string | null): SessionUser | null {
  const user = readJson(text)
  const userId = fieldOf(user, 'userId')
  const email = fieldOf(user, 'email')
  return isFilled(userId) && isFilled(email) ? { userId, email } : null
}

/** A session from its three stored texts; null unless all of them are there. */
export function assembleSession(
  accessToken: string | null,
  refreshToken: string | null,
  userText: string | null,
): AuthSession | null {
  const user = parseUser(userText)
  return accessToken && refreshToken && user ? { ...user, accessToken, refreshToken } : null
}

const isFilled = (value: unknown): value is string => typeof value === 'string' && value !== ''

function secureSlot(key: string): TextSlot {
  const options = { whenUnlockedThisDeviceOnly: true }
  return {
    read: () => secureStore.get(key, options),
    write: (text) => secureStore.set(key, text, options),
    clear: () => secureStore.remove(key, options),
  }
}
