import { contributionOf } from '@/core'
import { ValidationError } from '@/data/access/errors'
import { requireVisibleRow, scopeOfRow, softDelete } from '@/data/access/rules'
import { buildTransactionRow, type NewTransaction } from '@/data/access/transactions'
import { db } from '@/data/database'
import { ownerId } from '@/data/owner/owner'
import type { TransactionRecord } from '@/data/schema/records'
import { type Scope, sameScope } from '@/data/scope/scope'
import { forgetLocalEdit } from '@/data/signals/overwriteNotices'

/** Whether the transaction may change between the owner's budget and a shared one. */
export const isMovable = (transaction: TransactionRecord): boolean =>
  transaction.userId === ownerId() &&
  transaction.type !== 'transfer' &&
  contributionOf(transaction) === null

/**
 * Moves a transaction to another scope; `made` is all of it as it should stand there, or makes that
 * from the row as it is by then. A row never changes its scope, so a new one takes its place, linked
 * to the old one until both are uploaded.
 */
export function moveTransactionScope(
  id: string,
  target: Scope,
  made: NewTransaction | ((row: TransactionRecord) => NewTransaction),
): Promise<TransactionRecord> {
  return db.transaction().execute(async (tx) => {
    const old = await requireVisibleRow(tx, 'transactions', id)
    if (!isMovable(old)) throw new ValidationError('transaction is not movable')
    const input = typeof made === 'function' ? made(old) : made
    if (input.type !== old.type) throw new ValidationError('move keeps the type')
    if (sameScope(scopeOfRow(old), target)) {
      throw new ValidationError('move requires another scope')
    }

    const row = await buildTransactionRow(tx, input, { scope: target })
    const moved = await tx
      .insertInto('transactions')
      .values({ ...row, createdAt: old.createdAt })
      .returningAll()
      .executeTakeFirstOrThrow()
    await softDelete(tx, 'transactions', id)
    await tx.insertInto('moveLinks').values({ id: moved.id, oldId: id }).execute()
    forgetLocalEdit(id)
    return moved
  })
}
