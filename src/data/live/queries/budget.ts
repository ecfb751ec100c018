import { type Expression, type SqlBool, sql } from 'kysely'
import { liveUndeletedSpaceIds, scopeWhere } from '../../access/rules'
import { db } from '../../database'
import { activeScope, PERSONAL_SCOPE } from '../../scope/scope'

export const budgetPeriodsQuery = {
  /** The newest first. */
  list: (scope = activeScope()) =>
    db
      .selectFrom('budgetPeriods')
      .selectAll()
      .where(scopeWhere('budgetPeriods', scope))
      .where('deletedAt', 'is', null)
      .orderBy('periodStart', 'desc'),
}

const allocations = (scope = activeScope()) =>
  db
    .selectFrom('budgetAllocations')
    .selectAll()
    .where(scopeWhere('budgetAllocations', scope))
    .where('deletedAt', 'is', null)

export const allocationsQuery = {
  all: allocations,
  forPeriod: (periodId: string, scope = activeScope()) =>
    allocations(scope).where('budgetPeriodId', '=', periodId),
}

/** What still exists, in all scopes of the owner: money is set aside only for templates that do. */
export const reserveLiveSetsQuery = {
  all: () =>
    db
      .selectFrom('accounts')
      .select([sql<ReserveKind>`'account'`.as('kind'), 'id', NO_SPACE.as('spaceId')])
      .where('deletedAt', 'is', null)
      .where(personalOrShared('accounts'))
      .unionAll(
        db
          .selectFrom('categories')
          .select([sql<ReserveKind>`'category'`.as('kind'), 'id', NO_SPACE.as('spaceId')])
          .where('deletedAt', 'is', null)
          .where(personalOrShared('categories')),
      )
      .unionAll(
        db
          .selectFrom('spaceMembers')
          .select([sql<ReserveKind>`'member'`.as('kind'), 'userId as id', 'spaceId'])
          .where('revokedAt', 'is', null)
          .where('deletedAt', 'is', null)
          .where('spaceId', 'in', liveUndeletedSpaceIds()),
      ),
}

type ReserveKind = 'account' | 'category' | 'member'

const NO_SPACE = sql<string | null>`null`

function personalOrShared(table: 'accounts' | 'categories'): Expression<SqlBool> {
  const shared = sql<SqlBool>`${sql.ref(`${table}.spaceId`)} in ${liveUndeletedSpaceIds()}`
  return sql<SqlBool>`(${scopeWhere(table, PERSONAL_SCOPE)} or ${shared})`
}
