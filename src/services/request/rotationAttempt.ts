import { errorName } from '@/platform/errorText'
import { randomBytes } from '@/platform/random'
import { authRuntime } from './runtime'
import type { RotationAttemptStore } from './tokenStore'

/*
 * The service replaces a refresh token each time it is used. When its answer is lost, the old token
 * is spent and the new one unknown. So every try to rotate one token carries the same id, by which
 * the service gives the lost answer again, also after a restart.
 */

const BINDING_LENGTH = 16

const memorySlot = createMemoryRotationAttemptStore()
/** The last record used; it serves when the store can't be read. */
let lastRecord: string | null = null
let repeated = false

/** Whether the last attempt was begun before: the service may have answered it long ago. */
export const attemptIsRepeated = (): boolean => repeated

/** The id to send when rotating the refresh token that `binding` stands for. */
export async function beginRotationAttempt(binding = ''): Promise<string> {
  const record = (await storedRecord()) ?? lastRecord
  if (record !== null) {
    const [id, boundTo] = splitRecord(record)
    if (boundTo === binding) {
      lastRecord = record
      repeated = true
      return id
    }
  }
  const id = newRotationAttemptId()
  const begun = binding === '' ? id : `${id}.${binding}`
  lastRecord = begun
  repeated = false
  await guarded('[auth] не удалось сохранить попытку ротации', () => slot().write(begun))
  return id
}

/** Forgets the attempt: its new tokens are safely stored, or its session is over. */
export async function endRotationAttempt(): Promise<void> {
  lastRecord = null
  await guarded('[auth] не удалось удалить попытку ротации', () => slot().clear())
}

/** What ties an attempt to a refresh token without storing the token again. */
export const rotationAttemptBinding = (refreshToken: string | null | undefined): string =>
  (refreshToken ?? '').slice(-BINDING_LENGTH)

export const newRotationAttemptId = (): string => encodeBase64Url(randomBytes(16))

/** Base64url text without padding. */
export function encodeBase64Url(bytes: Uint8Array): string {
  const base64 = btoa(String.fromCharCode(...bytes))
  return base64.replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')
}

export function createMemoryRotationAttemptStore(): RotationAttemptStore {
  let stored: string | null = null
  return {
    read: async () => stored,
    async write(record) {
      stored = record
    },
    async clear() {
      stored = null
    },
  }
}

const slot = (): RotationAttemptStore => authRuntime().rotationAttempt ?? memorySlot

const storedRecord = () =>
  guarded('[auth] не удалось прочитать попытку ротации', () => slot().read())

function splitRecord(record: string): [id: string, binding: string] {
  const dot = record.indexOf('.')
  return dot < 0 ? [record, ''] : [record.slice(0, dot), record.slice(dot + 1)]
}

/** Logs a failure by its name alone: a message could quote the record, and with it a token's end. */
async function guarded<T>(failure: string, work: () => Promise<T>): Promise<T | null> {
  try {
    return await work()
  } catch (error) {
    console.warn(failure, errorName(error))
    return null
  }
}
