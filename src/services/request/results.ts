import { PASSWORD_REQUIRED } from '@/core'
import { errorName } from '@/platform/errorText'
import { ApiError } from './apiError'

/*
 * Screens get the outcome of a call as a record whose `status` names everything they treat
 * differently. These calls never throw.
 */

export type RemoteLoadResult<Data> =
  { status: 'ready'; data: Data } | { status: 'offline' } | { status: 'failed'; error: Error }

export type RemoteActionResult<Refusal, Done = { status: 'done' }> =
  Done | Refusal | { status: 'offline' } | { status: 'failed' }

/** Too many tries; the service may tell how long to wait. */
export type Limited = { status: 'limited'; retryAfterSec: number | null }

/** Why the service didn't accept a proof of identity. */
export type ProofRefusal = { status: ProofRefusalWord | 'password-required' } | Limited
type ProofRefusalWord = (typeof PROOF_REFUSALS)[keyof typeof PROOF_REFUSALS]

const PROOF_REFUSALS = {
  password_invalid: 'password',
  reauth_password_required: 'password-only',
  reauth_google_required: 'google-required',
  google_reauth_invalid: 'google-stale',
  google_nonce_expired: 'google-expired',
} as const

/** Reads a failure as the refusal of a proof; null when it is something else. */
export function proofRefusalOf(error: unknown): ProofRefusal | null {
  if (!(error instanceof ApiError)) return null
  const refusal = refusalByCode(error, PROOF_REFUSALS)
  if (refusal) return refusal
  const passwordMissing = error.status === 403 && error.bodyCode === PASSWORD_REQUIRED
  return passwordMissing ? { status: 'password-required' } : null
}

/** The word a table has for the failure's code; every table also knows "limited". */
export function refusalByCode<Word extends string>(
  { code, retryAfterSec }: ApiError,
  words: Partial<Record<ApiError['code'], Word>>,
): { status: Word } | Limited | null {
  if (code === 'rate_limited') return { status: 'limited', retryAfterSec }
  const status = words[code]
  return status ? { status } : null
}

/** Runs a read; `what` begins the log line of an unforeseen failure. */
export async function load<Data, Refusal = never>(
  what: string,
  read: () => Promise<Data>,
  refusalOf: (error: ApiError) => Refusal | null = () => null,
): Promise<RemoteLoadResult<Data> | Refusal> {
  try {
    return { status: 'ready', data: await read() }
  } catch (error) {
    const known = knownFailure(error, refusalOf)
    if (known) return known
    console.warn(what, errorLabel(error))
    return { status: 'failed', error: error instanceof Error ? error : new Error(String(error)) }
  }
}

/** Runs an action; `what` begins the log line of an unforeseen failure. */
export async function act<Done, Refusal = never>(
  what: string,
  action: () => Promise<Done>,
  refusalOf: (error: ApiError) => Refusal | null = () => null,
): Promise<RemoteActionResult<Refusal, Done>> {
  try {
    return await action()
  } catch (error) {
    const known = knownFailure(error, refusalOf)
    if (known) return known
    console.warn(what, errorLabel(error))
    return { status: 'failed' }
  }
}

/** The outcome of an action whose answer tells nothing more. */
export async function done(action: Promise<unknown>): Promise<{ status: 'done' }> {
  await action
  return { status: 'done' }
}

/** The result of an action; `look` finds out what came of it when its answer may have got lost. */
export async function withSecondLook<Result extends { status: string }>(
  action: Promise<Result>,
  look: () => Promise<Result | null>,
): Promise<Result> {
  const result = await action
  const isInDoubt = result.status === 'offline' || result.status === 'failed'
  return (isInDoubt && (await look())) || result
}

function knownFailure<Refusal>(
  error: unknown,
  refusalOf: (error: ApiError) => Refusal | null,
): Refusal | { status: 'offline' } | null {
  if (!(error instanceof ApiError)) return null
  return error.code === 'network' ? { status: 'offline' } : refusalOf(error)
}

/** A service's message may quote what the user typed, so logs get the code alone. */
const errorLabel = (error: unknown): string =>
  error instanceof ApiError ? `${error.code} (${error.status})` : errorName(error)
