import { type AuthSession, currentSession, fetchPowerSyncToken } from '@/services'

/** The latest token of each session, gone with it. */
const tokens = new WeakMap<AuthSession, string>()

/** A new token for the sync service; the sync client asks for one before the last expires. */
export async function renewSyncToken(): Promise<string> {
  const session = currentSession.get()
  const token = await fetchPowerSyncToken()
  if (session) tokens.set(session, token)
  return token
}

/** The token that the session got last; the service may no longer accept it. */
export function lastSyncToken(): string | undefined {
  const session = currentSession.get()
  return session ? tokens.get(session) : undefined
}
