import { useEffect } from 'react'
import { GOOGLE_WEB_CLIENT_ID } from '@/platform/buildSettings'
import { errorName } from '@/platform/errorText'
import { subscribeAppForeground } from '@/platform/foreground'
import { findGoogleId, type GoogleId } from '@/platform/googleId'
import { inOnePiece } from '@/platform/inOnePiece'
import { waitAtMost } from '@/platform/patience'
import { singleFlight } from '@/platform/singleFlight'
import { createStore, useStore } from '@/platform/store'
import { ApiError } from '../request/apiError'
import { fetchGoogleNonce, fetchGoogleStatus, fetchReauthNonce } from './signInApi'

// Does the service offer it?

/** Null until the service has answered; the answer then holds for the whole run. */
const offered = createStore<boolean | null>(null)

const askService = singleFlight(async () => {
  try {
    offered.set((await fetchGoogleStatus()).enabled)
  } catch (error) {
    console.warn('[google-status] статус не получен', errorName(error))
  }
  return offered.get() ?? false
})

/** Whether the service offers Google sign-in; false while it can't be asked. */
export const googleServerEnabled = async (): Promise<boolean> => offered.get() ?? askService()

const RETRY_DELAYS_MS = [5_000, 15_000, 30_000, 60_000]

/** Asks the service until it has answered, sooner again when the app returns to the foreground. */
export function askUntilAnswered(): () => void {
  let watching = true
  let failures = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  async function check() {
    clearTimeout(timer)
    await googleServerEnabled()
    clearTimeout(timer)
    if (!watching || offered.get() !== null) return
    timer = setTimeout(check, RETRY_DELAYS_MS[Math.min(failures, RETRY_DELAYS_MS.length - 1)])
    failures++
  }

  const leaveForeground = subscribeAppForeground(() => {
    if (offered.get() !== null) return
    failures = 0
    void check()
  })
  void check()

  return () => {
    watching = false
    clearTimeout(timer)
    leaveForeground()
  }
}

/** The same for a component; asks only while `active`. */
export function useGoogleServerEnabled(active: boolean): boolean {
  const enabled = useStore(offered)
  useEffect(() => (active ? askUntilAnswered() : undefined), [active])
  return active && enabled === true
}

// Can this device do it?

let found: { googleId: GoogleId | null } | null = null

/** This device's Google dialog; null when the build or the device has none. */
export function loadGoogleId(): GoogleId | null {
  found ??= { googleId: GOOGLE_WEB_CLIENT_ID ? findOrWarn() : null }
  return found.googleId
}

function findOrWarn(): GoogleId | null {
  const googleId = findGoogleId()
  if (!googleId) console.warn('[google] нативного модуля входа через Google нет в этой сборке')
  return googleId
}

export const googleProviderSupported = (): boolean => loadGoogleId() !== null

// Who is the user?

const KNOWN_FAILURES = ['play-services', 'network', 'no-account'] as const

export type GoogleFailure =
  | (typeof KNOWN_FAILURES)[number]
  | 'unavailable'
  | 'in-progress'
  | 'server-network'
  | 'rate-limited'
  | 'server'
  | 'failed'

export type GoogleTokenResult =
  | { kind: 'token'; idToken: string; nonce: string }
  | { kind: 'cancelled' }
  | { kind: 'failed'; reason: GoogleFailure }

const failed = (reason: GoogleFailure): GoogleTokenResult => ({ kind: 'failed', reason })

let asking = false

/** Has the user prove who they are with Google, for a sign-in or for a sensitive action. */
export async function getGoogleIdToken(purpose: 'signin' | 'reauth'): Promise<GoogleTokenResult> {
  const googleId = loadGoogleId()
  if (!googleId) return failed('unavailable')
  if (asking) return failed('in-progress')
  asking = true
  const closeWindow = googleId.openWindow?.()
  try {
    return await inOnePiece(() => requestToken(googleId, purpose))
  } finally {
    closeWindow?.()
    asking = false
  }
}

async function requestToken(
  googleId: GoogleId,
  purpose: 'signin' | 'reauth',
): Promise<GoogleTokenResult> {
  let nonce: string
  try {
    nonce = await (purpose === 'reauth' ? fetchReauthNonce() : fetchGoogleNonce())
  } catch (error) {
    return failed(nonceFailure(error))
  }

  try {
    const answer = await googleId.getIdToken(GOOGLE_WEB_CLIENT_ID, nonce)
    if (answer.kind === 'token') return { kind: 'token', idToken: answer.idToken, nonce }
    if (answer.kind === 'cancelled') return answer
    console.warn('[google] вход не выполнен, код', answer.reason)
    return failed(KNOWN_FAILURES.find((reason) => reason === answer.reason) ?? 'failed')
  } catch (error) {
    console.warn('[google] вход не выполнен', errorName(error))
    return failed('failed')
  }
}

function nonceFailure(error: unknown): GoogleFailure {
  if (!(error instanceof ApiError)) {
    console.warn('[google] nonce не получен', errorName(error))
    return 'server'
  }
  console.warn('[google] nonce не получен, статус', error.status)
  if (error.status === 0) return 'server-network'
  return error.status === 429 ? 'rate-limited' : 'server'
}

const SIGN_OUT_DEADLINE_MS = 4000

/** Forgets the Google account on this device; never fails, and keeps nobody waiting for long. */
export async function signOutOfGoogle(): Promise<void> {
  try {
    await waitAtMost(SIGN_OUT_DEADLINE_MS, loadGoogleId()?.signOut() ?? Promise.resolve())
  } catch (error) {
    console.warn('[google] выход из Google не выполнен', errorName(error))
  }
}
