import { scopeWhere } from '../../access/rules'
import { db } from '../../database'
import { activeScope } from '../../scope/scope'

const list = (scope = activeScope()) =>
  db
    .selectFrom('transactions')
    .selectAll()
    .where(scopeWhere('transactions', scope))
    .where('deletedAt', 'is', null)
    .orderBy('date', 'desc')
    .orderBy('createdAt', 'desc')

export const transactionsQuery = {
  /** The newest first. */
  list,
  recent: (limit = 10, scope = activeScope()) => list(scope).limit(limit),
}
