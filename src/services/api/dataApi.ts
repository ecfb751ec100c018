import type { z } from 'zod'
import {
  API_PATHS,
  CLIENT_CAPABILITIES_HEADER,
  CONTRIBUTION_AGREEMENT_CAPABILITY,
  type CrudBatchResult,
  type CrudEntryDto,
  crudBatchResultReadSchema,
  FX_CAPABILITY,
  FX_PEG_CAPABILITY,
  FX_PUBLISHED_CAPABILITY,
  fxRatesResponseSchema,
  type PushPreferences,
  personalEpochResponseSchema,
  powerSyncTokenResponseSchema,
  pushPreferencesResponseSchema,
  RECURRING_CURRENCY_CAPABILITY,
  REMINDER_CONFIRM_CAPABILITY,
  type registerPushDeviceSchema,
  revokeOtherSessionsResponseSchema,
  SESSION_PATHS,
  type SessionView,
  SPACES_CAPABILITY,
  sessionListResponseSchema,
} from '@/core'
import { rawFetch } from '../request/rawFetch'
import { currentSession } from '../session/session'
import { proofBody, type ReauthProof } from './reauthProof'
import { request } from './request'

/*
 * Calls for the signed-in user's own data. Shared spaces, reports and connected AI have files of
 * their own beside this one.
 */

const capabilities = (...names: string[]): string => names.join(',')

export const CLIENT_CAPABILITIES = capabilities(
  SPACES_CAPABILITY,
  FX_CAPABILITY,
  CONTRIBUTION_AGREEMENT_CAPABILITY,
)
export const CRUD_CAPABILITIES = capabilities(
  SPACES_CAPABILITY,
  FX_CAPABILITY,
  CONTRIBUTION_AGREEMENT_CAPABILITY,
  RECURRING_CURRENCY_CAPABILITY,
)

// An upload names only what the app version that queued its writes knew of.

export const PRE_AGREEMENT_CAPABILITIES = capabilities(
  SPACES_CAPABILITY,
  FX_CAPABILITY,
  RECURRING_CURRENCY_CAPABILITY,
)
export const PRE_RECURRING_CURRENCY_CAPABILITIES = capabilities(SPACES_CAPABILITY, FX_CAPABILITY)
export const LEGACY_QUEUE_CAPABILITIES = capabilities(SPACES_CAPABILITY)

export const FX_HISTORY_CAPABILITIES = capabilities(FX_PUBLISHED_CAPABILITY, FX_PEG_CAPABILITY)

const declaring = (names: string) => ({ [CLIENT_CAPABILITIES_HEADER]: names })

// Sync.

/** A token for the sync stream. */
export async function fetchPowerSyncToken(): Promise<string> {
  const answer = await request(API_PATHS.powerSyncToken, {
    method: 'GET',
    auth: true,
    headers: declaring(CLIENT_CAPABILITIES),
    schema: powerSyncTokenResponseSchema,
  })
  return answer.token
}

/** Uploads queued writes. */
export const postCrudBatch = (
  ops: readonly CrudEntryDto[],
  capabilityList = CRUD_CAPABILITIES,
): Promise<CrudBatchResult> =>
  request(API_PATHS.crud, {
    method: 'POST',
    body: { ops },
    auth: true,
    headers: declaring(capabilityList),
    schema: crudBatchResultReadSchema,
  })

/** How often the account's personal data has been erased. */
export async function fetchPersonalEpoch(): Promise<number> {
  const schema = personalEpochResponseSchema
  const path = API_PATHS.accountPersonalEpoch
  return (await request(path, { method: 'GET', auth: true, schema })).personal_epoch
}

/** The exchange rates published for a day. */
export const fetchFxRatesOn = (day: string): Promise<z.output<typeof fxRatesResponseSchema>> =>
  request(`${API_PATHS.fxRates}?date=${encodeURIComponent(day)}`, {
    method: 'GET',
    auth: true,
    headers: declaring(FX_HISTORY_CAPABILITIES),
    schema: fxRatesResponseSchema,
  })

// The account's sessions.

export async function listSessions(): Promise<SessionView[]> {
  const schema = sessionListResponseSchema
  return (await request(API_PATHS.sessions, { method: 'GET', auth: true, schema })).sessions
}

export async function revokeSession(sessionId: string, proof: ReauthProof): Promise<void> {
  const path = SESSION_PATHS.session(sessionId)
  await request(path, { method: 'DELETE', body: proofBody(proof), auth: true })
}

/** Ends every other session; gives how many there were. */
export async function revokeOtherSessions(proof: ReauthProof): Promise<number> {
  const answer = await request(API_PATHS.sessionsRevokeOthers, {
    method: 'POST',
    body: proofBody(proof),
    auth: true,
    schema: revokeOtherSessionsResponseSchema,
  })
  return answer.revoked
}

// Erasure.

export async function deleteUserAccountRequest(proof: ReauthProof): Promise<void> {
  await request(API_PATHS.account, { method: 'DELETE', body: proofBody(proof), auth: true })
}

export async function deletePersonalDataRequest(proof: ReauthProof): Promise<void> {
  const path = API_PATHS.accountPersonalData
  await request(path, { method: 'DELETE', body: proofBody(proof), auth: true })
}

// Push notifications.

export async function registerPushDeviceRequest(
  body: z.input<typeof registerPushDeviceSchema>,
): Promise<void> {
  const headers = declaring(REMINDER_CONFIRM_CAPABILITY)
  await request(API_PATHS.pushDevice, { method: 'PUT', body, auth: true, headers })
}

/**
 * Releases this device's push token as well as it can: it may be the last act of a session, so it
 * neither refreshes nor fails. What stays registered goes when the service ends the session.
 */
export async function unregisterPushDeviceRequest(timeoutMs: number): Promise<void> {
  const token = currentSession.get()?.accessToken
  if (token) await rawFetch(API_PATHS.pushDevice, { method: 'DELETE', token, timeoutMs })
}

export const fetchPushPreferences = (): Promise<PushPreferences> =>
  request(API_PATHS.pushPreferences, {
    method: 'GET',
    auth: true,
    schema: pushPreferencesResponseSchema,
  })

/** Saves the preferences; gives them as the service stored them. */
export const savePushPreferencesRequest = (body: PushPreferences): Promise<PushPreferences> =>
  request(API_PATHS.pushPreferences, {
    method: 'PUT',
    body,
    auth: true,
    schema: pushPreferencesResponseSchema,
  })
