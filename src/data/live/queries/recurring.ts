import { scopeWhere } from '../../access/rules'
import { db } from '../../database'
import { activeScope } from '../../scope/scope'

export const recurringQuery = {
  /** The next due first. */
  list: (scope = activeScope()) =>
    db
      .selectFrom('recurringTransactions')
      .selectAll()
      .where(scopeWhere('recurringTransactions', scope))
      .where('deletedAt', 'is', null)
      .orderBy('nextDate'),
}
