import {
  AMOUNT_MAIN_IDENTITY,
  type CrudEntryDto,
  type CrudSkipReason,
  isWritableTable,
  PERSONAL_ERASED,
  type WritableTable,
} from '@/core'
import type { Account } from './accounts'
import { checkedColumns, checkRequired, emptyColumns, UploadRefusal } from './columns'
import { ERASABLE } from './erasure'
import type { Row, Rows } from './rows'
import { memberOf } from './spaces'

/** What an accepted entry does: it writes a row, removes it (null) or is passed over. */
export type Effect = { table: WritableTable } & (
  | { id: string; row: Row | null }
  | { skip: CrudSkipReason }
)

/** Decides about one entry and changes nothing yet; throws `UploadRefusal`. */
export function effectOf(rows: Rows, account: Account, entry: CrudEntryDto): Effect {
  const { op, table, data } = entry
  if (!isWritableTable(table)) throw new UploadRefusal('not_writable', `${table} is not writable`)

  // An account has one settings row, whatever id a device gave its own before the sign-in.
  const isSettings = table === 'user_settings'
  if (isSettings && op === 'delete') return { table, skip: 'missing' }
  const id = isSettings ? account.id : entry.id
  const row = rows.get(table, id)
  const spaceId = (row ?? data)?.space_id ?? null

  const epoch = entry.personal_epoch ?? account.personalEpoch
  if (spaceId === null && ERASABLE.includes(table) && epoch < account.personalEpoch) {
    throw new UploadRefusal(PERSONAL_ERASED, 'the personal data was erased after this write')
  }
  const withinReach =
    spaceId === null
      ? row === undefined || row.user_id === account.id
      : memberOf(rows, String(spaceId), account.id) !== undefined
  if (op !== 'put' && !(row && withinReach)) return { table, skip: 'missing' }
  if (!withinReach) throw new UploadRefusal('23503', 'the row or its space is out of reach')
  if (data === null) return { table, id, row: null }

  if (row && isOlder(data.updated_at, row)) return { table, skip: 'stale' }
  const keepsScope = op === 'patch' && data.space_id === undefined
  if (row && !keepsScope && (data.space_id ?? null) !== spaceId) {
    throw new UploadRefusal('scope_immutable', 'a row never changes its scope')
  }
  const next: Row = {
    ...(op === 'patch' && row ? row : emptyColumns(table)),
    ...checkedColumns(rows, table, data),
    id,
    user_id: row?.user_id ?? account.id,
    ...(isSettings && { personal_epoch: account.personalEpoch }),
  }
  checkRequired(table, next)
  if (table === 'transactions') checkMainAmount(next)
  return { table, id, row: next }
}

/** The last change wins; one dated at the epoch's start yields to any row that is there. */
function isOlder(sentAt: unknown, row: Row): boolean {
  if (sentAt === undefined) return false
  const sentMs = Date.parse(String(sentAt))
  return sentMs === 0 || sentMs < Date.parse(String(row.updated_at))
}

function checkMainAmount(row: Row): void {
  if (row.deleted_at !== null || row.currency !== row.main_currency) return
  if (row.amount_main === row.amount && Number(row.fx_rate) === 1) return
  throw new UploadRefusal(AMOUNT_MAIN_IDENTITY, 'amount_main differs in the same currency')
}
