import { liveSpaceIds, ownQuickQuery, ownSettings } from '../../access/rules'
import { db } from '../../database'
import { activeScope } from '../../scope/scope'

/** One row, or none while the account's data has not arrived. */
export const userSettingsQuery = () =>
  db.selectFrom('userSettings').selectAll().where(ownSettings()).where('deletedAt', 'is', null)

/** The main currency of a scope, as stored; none for a space that the owner has left. */
export const epochQuery = (scope = activeScope()) =>
  scope.kind === 'space'
    ? db
        .selectFrom('spaces')
        .select('currency as mainCurrency')
        .where('id', '=', scope.spaceId)
        .where('deletedAt', 'is', null)
        .where('id', 'in', liveSpaceIds())
    : db
        .selectFrom('userSettings')
        .select('mainCurrency')
        .where(ownSettings())
        .where('deletedAt', 'is', null)

export const quickQueriesQuery = {
  list: () =>
    db
      .selectFrom('quickQueries')
      .selectAll()
      .where(ownQuickQuery())
      .where('deletedAt', 'is', null)
      .orderBy('sortOrder')
      .orderBy('createdAt'),
}

/** Writes that the service refused, the newest first. */
export const rejectionsQuery = {
  list: () => db.selectFrom('syncRejections').selectAll().orderBy('occurredAt', 'desc'),
}
