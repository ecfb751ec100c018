import type { SignInMethodsResponse } from '@/core'
import { type DateLocale, defaultDatePrefs, formatDate, type Translate } from '@/i18n'
import {
  type ConnectRefusal,
  connectGoogleAccount,
  type GoogleCredential,
  loadSignInMethods,
  type ReauthProof,
  type RemoteActionResult,
  type UnlinkRefusal,
  unlinkGoogleAccount,
  withSecondLook,
} from '@/services'
import { rateLimitText } from '../identity/errorTexts'

/**
 * What can be done about an account's Google link. Either change needs the password; "last-method"
 * has none, and without Google nobody could sign in.
 */
export function linkChange({
  password,
  google,
}: SignInMethodsResponse): 'link' | 'unlink' | 'last-method' | null {
  if (google) return password ? 'unlink' : 'last-method'
  return password ? 'link' : null
}

export function linkState(
  { google, googleLinkedAt }: SignInMethodsResponse,
  now: Date,
  locale: DateLocale,
  t: Translate,
): string {
  if (!google) return t('signInMethods.googleNotLinked')
  const date = formatDate(googleLinkedAt ?? '', 'dayMonthYear', defaultDatePrefs(locale), now)
  return date ? t('signInMethods.googleLinkedAt', { date }) : t('signInMethods.googleLinked')
}

type Changed = { status: 'done'; methods: SignInMethodsResponse }
export type Linked = RemoteActionResult<ConnectRefusal, Changed>
export type Unlinked = RemoteActionResult<UnlinkRefusal, Changed>

export const link = (credential: GoogleCredential, password: string): Promise<Linked> =>
  withSecondLook(connectGoogleAccount(credential, password), () => changedTo(true))

export const unlink = (proof: ReauthProof): Promise<Unlinked> =>
  withSecondLook(unlinkGoogleAccount(proof), () => changedTo(false))

async function changedTo(google: boolean): Promise<Changed | null> {
  const found = await loadSignInMethods()
  return found.status === 'ready' && found.data.google === google
    ? { status: 'done', methods: found.data }
    : null
}

/** Why Google wasn't connected; null when the password field tells it. */
export function linkNotice(refusal: Exclude<Linked, Changed>, t: Translate): string | null {
  switch (refusal.status) {
    case 'password':
      return null
    case 'stale':
      return t('signInMethods.linkStale')
    case 'expired':
      return t('auth.google.nonceExpired')
    case 'already-linked':
      return t('signInMethods.linkAlready')
    case 'taken':
      return t('signInMethods.linkTaken')
    case 'disabled':
      return t('auth.google.unavailable')
    case 'limited':
      return rateLimitText(refusal.retryAfterSec, t)
    case 'offline':
      return t('signInMethods.linkOffline')
    case 'failed':
      return t('signInMethods.linkFailed')
  }
}

/** Why Google is still connected; null when the password field tells it. */
export function unlinkNotice(refusal: Exclude<Unlinked, Changed>, t: Translate): string | null {
  switch (refusal.status) {
    case 'password':
      return null
    case 'last-method':
    case 'google-required':
      return t('signInMethods.lastMethod')
    case 'limited':
      return rateLimitText(refusal.retryAfterSec, t)
    case 'offline':
      return t('signInMethods.actionOffline')
    case 'failed':
      return t('signInMethods.actionFailed')
  }
}
