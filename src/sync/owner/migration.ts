import type { AuthResultResponse } from '@/core'
import { db } from '@/data/database'
import { MERGE_YIELD_AT, newUpdatedAt } from '@/data/owner/clock'
import { localOwner } from '@/data/owner/owner'
import type { DataHandle } from '@/data/schema/records'
import { OWNED_TABLES, type OwnedTable } from '@/data/schema/tableGroups'
import type { Kv } from '@/platform/kv'
import { writeSuperseded } from '../upload/superseded'
import {
  claimDevice,
  clearIntent,
  type MigrationIntent,
  readClaimRow,
  readIntent,
  resolveBinding,
  writeIntent,
} from './binding'
import { laterThanBefore, reissueDerivedIds, yieldingFor } from './reissue'

// ---- The plan --------------------------------------------------------------------------------

/** What becomes of the device's data after a sign-in. */
export type MigrationPlan =
  | { kind: 'nothing-to-migrate' }
  | { kind: 'migrate' }
  | { kind: 'undecidable'; reason: 'unknown-currency' | 'foreign-rows' }
  | { kind: 'replace-only'; accountCurrency: string; localCurrency: string }
  | { kind: 'choice'; accountCurrency: string }

type Holdings = {
  account: AuthResultResponse['account']
  hasLocalData: boolean
  localMainCurrency: string | null
}

export function planMigration({
  account: { hasData, mainCurrency: accountCurrency },
  hasLocalData,
  localMainCurrency: localCurrency,
}: Holdings): MigrationPlan {
  if (!hasLocalData) return { kind: 'nothing-to-migrate' }
  if (!hasData) return { kind: 'migrate' }
  if (!accountCurrency || !localCurrency) return { kind: 'undecidable', reason: 'unknown-currency' }
  if (accountCurrency !== localCurrency) {
    return { kind: 'replace-only', accountCurrency, localCurrency }
  }
  return { kind: 'choice', accountCurrency }
}

// ---- The move --------------------------------------------------------------------------------

type MigrationResult = {
  migratedRows: number
  /** There was nothing (left) to move. */
  noop: boolean
}

/**
 * Moves all rows of the local owner to an account, in one transaction. The stored intent lets the
 * next start finish what an end of the app interrupts; nothing moves if `confirm` throws at the end.
 */
export async function migrateLocalUser(
  kv: Kv,
  intent: MigrationIntent,
  confirm = () => {},
): Promise<MigrationResult> {
  if (intent.from === intent.to) throw new Error('migration: from и to совпадают')
  await writeIntent(kv, intent)
  let migratedRows: number
  try {
    migratedRows = await db.transaction().execute(async (tx) => {
      const moved = await migrateIn(tx, kv, intent)
      confirm()
      return moved
    })
  } catch (error) {
    const landed = await hasLanded(intent).catch(() => false)
    if (!landed) localOwner.set(intent.from)
    throw error
  }
  await clearIntent(kv)
  return { migratedRows, noop: migratedRows === 0 }
}

async function migrateIn(
  tx: DataHandle,
  kv: Kv,
  { from, to, accountHasData }: MigrationIntent,
): Promise<number> {
  const at = newUpdatedAt()
  const after = new Date(at.getTime() + 1)
  const reissued = await reissueDerivedIds(tx, from, to, at, {
    dropUnusedSeedCategories: accountHasData === true,
  })
  const { groups, categories, periods, allocations } = reissued
  console.warn(
    `[migration] перевыдано id: групп ${groups}, категорий ${categories}, ` +
      `периодов ${periods}, аллокаций ${allocations}`,
  )

  let moved = groups + categories + periods + (await moveSettings(tx, from, to, after))
  for (const table of OWNED_TABLES) {
    const yielding = yieldingFor(reissued, table)
    const rows = () => tx.updateTable<OwnedTable>(table).where('userId', '=', from).returning('id')
    const own = await rows()
      .set({ userId: to, updatedAt: laterThanBefore(after) })
      .where('id', 'not in', yielding)
      .execute()
    const yielded = await rows()
      .set({ userId: to, updatedAt: MERGE_YIELD_AT })
      .where('id', 'in', yielding)
      .execute()
    moved += own.length + yielded.length
  }

  localOwner.set(to)
  await claimDevice(kv, to, { tx })
  await writeSuperseded(tx, reissued.superseded)
  return moved
}

/** An account has one settings row; gives how many rows moved. */
async function moveSettings(tx: DataHandle, from: string, to: string, at: Date): Promise<number> {
  const settings = await tx
    .deleteFrom('userSettings')
    .where('userId', '=', from)
    .returningAll()
    .executeTakeFirst()
  if (!settings) return 0

  const { mainCurrency, locale } = settings
  const kept = await tx
    .updateTable('userSettings')
    .set({ mainCurrency, locale, updatedAt: at })
    .where('id', '=', to)
    .returning('id')
    .executeTakeFirst()
  if (kept) return 1

  // Empty formats stand for the defaults.
  const formats = { timeFormat: null, dateFormat: null, weekStart: null }
  const copy = { ...settings, ...formats, id: to, userId: to, updatedAt: at }
  await tx.insertInto('userSettings').values(copy).execute()
  return 1
}

/** Whether the rows moved although the transaction failed; the claim alone may be an older one. */
async function hasLanded({ from, to }: MigrationIntent): Promise<boolean> {
  const left = await db
    .selectFrom('userSettings')
    .select('id')
    .where('userId', '=', from)
    .executeTakeFirst()
  return !left && (await readClaimRow()) === to
}

/** Finishes a move that an earlier run began; null when there is none to finish. */
export async function resumeMigration(kv: Kv): Promise<MigrationResult | null> {
  const intent = await readIntent(kv)
  if (!intent) return null
  const binding = await resolveBinding(kv)
  if (binding !== null && binding !== intent.to) {
    await clearIntent(kv)
    console.warn('[migration] намерение протухло: устройство заявлено другим аккаунтом')
    return null
  }
  const result = await migrateLocalUser(kv, intent)
  if (result.noop) console.warn('[migration] намерение найдено, но строк со старым user_id нет')
  return result
}
