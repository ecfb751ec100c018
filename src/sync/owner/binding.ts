import { db } from '@/data/database'
import type { DataHandle } from '@/data/schema/records'
import type { Kv } from '@/platform/kv'
import { parseObject } from '../upload/uploadQueue'

/*
 * Whose account this device's data belongs to, and the two changes of ownership that a restart may
 * interrupt. The binding is noted twice: in the database, where it changes together with the rows,
 * and in the device's store, which outlives the database.
 */

const BINDING_KEY = 'kavro.account.bound_user_id'
const INTENT_KEY = 'kavro.migration.intent'
const WIPE_KEY = 'kavro.account.wipe_pending'
const CLAIM_ID = 'current'

/** How a signing-in user meets the device's data; "wipe-blocked" while it holds unsent writes. */
export type AttachmentDecision = 'migrate' | 'attach' | 'wipe' | 'wipe-blocked'

/** Local rows that are to move from one owner to another. */
export type MigrationIntent = {
  from: string
  to: string
  /** The user keeps the local data although the account has data too. */
  accountHasData?: true
}

/** Local data would have been wiped with nothing to replace it; everything is as it was. */
export class LocalDataUntouchedError extends Error {
  override readonly name = 'LocalDataUntouchedError'

  constructor(readonly branch: 'replace' | 'wipe') {
    const road = branch === 'replace' ? 'replace' : 'attach'
    super(`${road}: синхронизация выключена в сборке, локальные данные заменить нечем`)
  }
}

// ---- The binding -----------------------------------------------------------------------------

export const readBinding = (kv: Kv): Promise<string | null> => readText(kv, BINDING_KEY)
const writeBinding = (kv: Kv, userId: string): Promise<void> => kv.set(BINDING_KEY, userId)
export const clearBinding = (kv: Kv): Promise<void> => kv.remove(BINDING_KEY)

export function decideAttachment(
  binding: string | null,
  userId: string,
): Exclude<AttachmentDecision, 'wipe-blocked'> {
  if (binding === null) return 'migrate'
  return binding === userId ? 'attach' : 'wipe'
}

/** The database's own record of its account. */
export async function readClaimRow(): Promise<string | null> {
  const claim = await db
    .selectFrom('localUser')
    .select('boundUserId')
    .where('id', '=', CLAIM_ID)
    .executeTakeFirst()
  return claim?.boundUserId ?? null
}

/**
 * Claims the device for an account. Within an open transaction only the database's record changes:
 * the store could not be rolled back with it.
 */
export async function claimDevice(
  kv: Kv,
  userId: string,
  { tx }: { tx?: DataHandle } = {},
): Promise<void> {
  if (tx) return writeClaimRow(tx, userId)
  await db.transaction().execute((own) => writeClaimRow(own, userId))
  await writeBinding(kv, userId)
}

async function writeClaimRow(tx: DataHandle, userId: string): Promise<void> {
  await clearClaimRow(tx)
  await tx.insertInto('localUser').values({ id: CLAIM_ID, boundUserId: userId }).execute()
}

async function clearClaimRow(tx: DataHandle): Promise<void> {
  await tx.deleteFrom('localUser').execute()
}

/** Leaves the device to no account. */
export async function releaseDevice(kv: Kv): Promise<void> {
  await db.transaction().execute(clearClaimRow)
  await clearBinding(kv)
}

/** The device's account; a store that has lost it gets it back from the database. */
export async function resolveBinding(kv: Kv): Promise<string | null> {
  const binding = await readBinding(kv)
  if (binding !== null) return binding
  const claim = await readClaimRow()
  if (claim !== null) await writeBinding(kv, claim)
  return claim
}

// ---- Interrupted changes ---------------------------------------------------------------------

export async function readIntent(kv: Kv): Promise<MigrationIntent | null> {
  const { from, to, accountHasData } = parseObject(await kv.get(INTENT_KEY)) ?? {}
  if (typeof from !== 'string' || typeof to !== 'string') return null
  if (from === '' || to === '' || from === to) return null
  return { from, to, ...(accountHasData === true && { accountHasData }) }
}

export const writeIntent = (kv: Kv, { from, to, accountHasData }: MigrationIntent): Promise<void> =>
  kv.set(INTENT_KEY, JSON.stringify({ from, to, accountHasData }))

export const clearIntent = (kv: Kv): Promise<void> => kv.remove(INTENT_KEY)

/** The user for whom the database is being replaced. */
export const readWipeMarker = (kv: Kv): Promise<string | null> => readText(kv, WIPE_KEY)
export const writeWipeMarker = (kv: Kv, userId: string): Promise<void> => kv.set(WIPE_KEY, userId)
export const clearWipeMarker = (kv: Kv): Promise<void> => kv.remove(WIPE_KEY)

/** An empty text counts as none. */
const readText = async (kv: Kv, key: string): Promise<string | null> => (await kv.get(key)) || null
