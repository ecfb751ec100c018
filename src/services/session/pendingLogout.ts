import { API_PATHS } from '@/core'
import { errorName } from '@/platform/errorText'
import { createPromiseChain } from '@/platform/promiseChain'
import { readJson } from '@/platform/readJson'
import { singleFlight } from '@/platform/singleFlight'
import { rawFetch } from '../request/rawFetch'
import { authRuntime } from '../request/runtime'
import type { PendingLogoutStore } from '../request/tokenStore'

/*
 * A logout ends the session here at once, but its refresh token stays valid until the service hears
 * of it. Such tokens are kept and logged out in the background.
 */

const MAX_OWED = 5
const FIRST_DELAY_MS = 30_000
const LONGEST_DELAY_MS = 60_000

let attempts = 0
let timer: ReturnType<typeof setTimeout> | null = null
const editList = createPromiseChain()

/** Whether an answer means that the token is logged out. */
export const logoutReachedServer = (status: number): boolean => status === 204

/**
 * Logs a session out without waiting for the service. The logout is owed before it is sent, since
 * the user may close the app right after.
 */
export async function logOutInBackground(refreshToken: string): Promise<void> {
  await rememberPendingLogout(refreshToken)
  void send([refreshToken])
}

/** Owes the logout of this refresh token. */
export async function rememberPendingLogout(refreshToken: string): Promise<void> {
  const store = authRuntime().pendingLogout
  if (!store) return
  try {
    await changeList(store, (owed) => [
      ...owed.filter((token) => token !== refreshToken),
      refreshToken,
    ])
  } catch (error) {
    console.warn('[auth] незавершённый выход не сохранён', errorName(error))
  }
  scheduleRetry()
}

/** Logs out what is owed; calls during a run join it. */
export const retryPendingLogouts = singleFlight(async () => {
  const store = authRuntime().pendingLogout
  if (!store) return

  let owed: string[]
  try {
    owed = await readList(store)
  } catch (error) {
    console.warn('[auth] незавершённые выходы не прочитаны', errorName(error))
    return
  }
  if (owed.length === 0) {
    attempts = 0
    return
  }
  await send(owed)
})

/** Tells the service of these logouts, and owes on what it doesn't confirm. */
async function send(owed: readonly string[]): Promise<void> {
  const settled = new Set<string>()
  for (const refreshToken of owed) {
    const { status } = await rawFetch(API_PATHS.logout, { method: 'POST', body: { refreshToken } })
    if (logoutReachedServer(status)) settled.add(refreshToken)
  }

  const store = authRuntime().pendingLogout
  if (!store) return
  try {
    // The list may have grown meanwhile.
    const left = await changeList(store, (now) => now.filter((token) => !settled.has(token)))
    if (left.length === 0) {
      attempts = 0
      return
    }
  } catch (error) {
    console.warn('[auth] незавершённые выходы не записаны', errorName(error))
  }
  scheduleRetry()
}

/** Retries without waiting for the timer, and starts its delays anew. */
export function retryPendingLogoutsNow(): Promise<void> {
  if (timer !== null) clearTimeout(timer)
  timer = null
  attempts = 0
  return retryPendingLogouts()
}

function scheduleRetry(): void {
  if (timer !== null) return
  const delay = Math.min(FIRST_DELAY_MS * 2 ** attempts, LONGEST_DELAY_MS)
  attempts++
  timer = setTimeout(() => {
    timer = null
    void retryPendingLogouts()
  }, delay)
}

function changeList(
  store: PendingLogoutStore,
  change: (owed: string[]) => string[],
): Promise<string[]> {
  return editList(async () => {
    const owed = change(await readList(store)).slice(-MAX_OWED)
    await (owed.length === 0 ? store.clear() : store.write(JSON.stringify(owed)))
    return owed
  })
}

async function readList(store: PendingLogoutStore): Promise<string[]> {
  const list = readJson(await store.read())
  return Array.isArray(list) ? list.filter((item) => typeof item === 'string') : []
}
