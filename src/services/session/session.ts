import { errorName } from '@/platform/errorText'
import { createPromiseChain } from '@/platform/promiseChain'
import { createStore, type ReadonlyStore } from '@/platform/store'
import { endRotationAttempt } from '../request/rotationAttempt'
import { authRuntime } from '../request/runtime'
import type { AuthSession } from '../request/tokenStore'
import { resetTelemetry } from '../telemetry/controller'

export type { AuthSession } from '../request/tokenStore'

/*
 * Memory is the truth for this run and changes first; the store follows. Its failures are logged by
 * name alone, since a message could quote the stored text.
 */

const current = createStore<AuthSession | null>(null)
let restored = false
let generation = 0

/** One write at a time: mixed writes could store one user's name with another's token. */
const storeChange = createPromiseChain()

/** Who is signed in. Renewed tokens make another session of the same user. */
export const currentSession: ReadonlyStore<AuthSession | null> = current

export const isAuthenticated = (): boolean => current.get() !== null

/** Rises with every restore, sign-in and end of a session; work begun under an older one is void. */
export const sessionGeneration = (): number => generation

/** Brings back the stored session, once per process. */
export async function restoreSession(): Promise<AuthSession | null> {
  if (restored) return current.get()
  let stored: AuthSession | null = null
  let readable = true
  try {
    stored = await authRuntime().store.read()
  } catch (error) {
    readable = false
    console.warn('[auth] не удалось прочитать сессию, продолжаем без неё', errorName(error))
  }
  // Someone signed in or out while the store was being read.
  if (restored) return current.get()
  if (readable) generation++
  publish(stored)
  return current.get()
}

/**
 * Goes on with the session of an earlier page, whose last rotation may still be unanswered: the next
 * one has to repeat it.
 */
export function resumeSession(session: AuthSession): void {
  generation++
  publish(session)
}

/** Starts the session of a fresh sign-in. */
export async function setSession(session: AuthSession): Promise<void> {
  generation++
  publish(session)
  await storeSession(session)
  await endRotationAttempt()
}

/**
 * Takes the new tokens of a rotation that began under `forGeneration`. "changed": another session
 * is in force by now and stays; "memory": the device's store still holds the old tokens.
 */
export async function setRotatedSession(
  forGeneration: number,
  session: AuthSession,
): Promise<'changed' | 'stored' | 'memory'> {
  if (generation !== forGeneration || current.get() === null) return 'changed'
  publish(session)
  return (await storeSession(session)) ? 'stored' : 'memory'
}

/** Ends the session on this device. */
export async function clearSession(): Promise<void> {
  generation++
  resetTelemetry()
  publish(null)
  try {
    await storeChange(() => authRuntime().store.clear())
  } catch (error) {
    console.warn('[auth] не удалось очистить защищённое хранилище', errorName(error))
  }
  await endRotationAttempt()
}

function publish(next: AuthSession | null): void {
  restored = true
  current.set(next)
}

async function storeSession(session: AuthSession): Promise<boolean> {
  try {
    await storeChange(() => authRuntime().store.write(session))
    return true
  } catch (error) {
    console.warn('[auth] не удалось сохранить сессию в защищённом хранилище', errorName(error))
    return false
  }
}
