import { errorText } from '@/platform/errorText'
import type { Kv } from '@/platform/kv'
import { createPlatformKv } from '@/platform/kv'
import { createListeners } from '@/platform/listeners'
import { isOffline, subscribeOnline } from '@/platform/online'
import { createStore } from '@/platform/store'
import { SCOPED_TABLES, TABLES } from '../schema/tables'

// ---- The network -----------------------------------------------------------------------------

/** Whether the device knows that it is offline; a phone never says so. */
export const networkWatch = {
  isOffline,
  subscribe: (listener: (state: 'online' | 'offline') => void): (() => void) =>
    subscribeOnline(() => listener(isOffline() ? 'offline' : 'online')),
}

// ---- Another try for recurring transactions --------------------------------------------------

/** Why a recurring transaction that was blocked, or has just been planned, may now post. */
export type RecurringRetry = 'upload' | 'rates' | 'own-rates' | 'templates'

const retries = createListeners<[RecurringRetry]>()

export const notifyRecurringRetry = retries.tell
export const subscribeRecurringRetry = retries.add

// ---- Transactions on the move ----------------------------------------------------------------

/** From the new id of each transaction that moved between scopes to its old one. */
export type MoveLinks = ReadonlyMap<string, string>

export type MoveLinkStore = {
  read(): Promise<MoveLinks>
  clear(newIds: string[]): Promise<void>
}

export const NO_MOVE_LINKS: MoveLinkStore = {
  read: async () => new Map(),
  clear: async () => {},
}

/** One half of a move: the new row or the deleted old one, and the id of the other half. */
export type MoveMark = { role: 'new' | 'old'; pair: string }

type QueuedEntry = { op: string; table: string; id: string; transactionId?: number }

/** Finds the halves of moves among queued entries, for the service to apply both or neither. */
export function moveMarks<Entry extends QueuedEntry>(
  entries: readonly Entry[],
  links: MoveLinks,
): Map<Entry, MoveMark> {
  const marks = new Map<Entry, MoveMark>()
  if (links.size === 0) return marks
  for (const put of entries) {
    const oldId = is(put, 'PUT') ? links.get(put.id) : undefined
    if (oldId === undefined) continue
    marks.set(put, { role: 'new', pair: oldId })
    const deletion = entries.find(
      (entry) =>
        is(entry, 'PATCH') &&
        entry.id === oldId &&
        put.transactionId !== undefined &&
        entry.transactionId === put.transactionId,
    )
    if (deletion) marks.set(deletion, { role: 'old', pair: put.id })
  }
  return marks
}

const is = (entry: QueuedEntry, op: string): boolean =>
  entry.table === TABLES.transactions.name && entry.op.toUpperCase() === op

// ---- The health of the sync ------------------------------------------------------------------

/** Something that went wrong, and when. */
export type HealthMark = { at: number; message: string }

const health = createStore<{ checkpoint: HealthMark | null; contract: HealthMark | null }>({
  checkpoint: null,
  contract: null,
})

const markNow = (error: unknown): HealthMark => ({ at: Date.now(), message: errorText(error) })

export const subscribeSyncHealth = health.subscribe

/** The service did not confirm the last upload. */
export const checkpointFailure = (): HealthMark | null => health.get().checkpoint

export const markCheckpointFailure = (error: unknown): void =>
  health.set({ ...health.get(), checkpoint: markNow(error) })

export function clearCheckpointFailure(): void {
  if (checkpointFailure()) health.set({ ...health.get(), checkpoint: null })
}

/** App and service no longer understand each other. */
export const contractMismatch = (): HealthMark | null => health.get().contract

export const markContractMismatch = (error: unknown): void =>
  health.set({ ...health.get(), contract: markNow(error) })

export function clearContractMismatch(): void {
  if (contractMismatch()) health.set({ ...health.get(), contract: null })
}

// ---- Spaces that closed with unsent writes ---------------------------------------------------

/** A write that the service passed over, as its row no longer exists there. */
export type MissedWrite = { table: string; id: string; data: Record<string, unknown> | null }

const scopedTables: ReadonlySet<string> = new Set(SCOPED_TABLES.map((table) => TABLES[table].name))
const unsentKey = (spaceId: string): string => `kavro.space-unsent.${spaceId}`

/** Remembers the spaces of missed writes, until each one's closing notice tells of them. */
export async function noteSpaceUnsent(
  writes: readonly MissedWrite[],
  spaceOf: (table: string, id: string) => Promise<string | null>,
  kv: Kv = createPlatformKv(),
): Promise<void> {
  const spaces = new Set<string>()
  for (const { table, id, data } of writes) {
    if (!scopedTables.has(table)) continue
    const sent = data?.space_id
    const space = typeof sent === 'string' ? sent : await spaceOf(table, id)
    if (space) spaces.add(space)
  }
  for (const space of spaces) await kv.set(unsentKey(space), '1')
}

/** Whether writes to this space were lost; tells so once. */
export async function takeSpaceUnsent(
  spaceId: string,
  kv: Kv = createPlatformKv(),
): Promise<boolean> {
  if ((await kv.get(unsentKey(spaceId))) === null) return false
  await kv.remove(unsentKey(spaceId))
  return true
}
