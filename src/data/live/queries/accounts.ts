import { scopeWhere } from '../../access/rules'
import { db } from '../../database'
import { activeScope } from '../../scope/scope'

export const accountsQuery = {
  /** Archived ones too. */
  active: (scope = activeScope()) =>
    db
      .selectFrom('accounts')
      .selectAll()
      .where(scopeWhere('accounts', scope))
      .where('deletedAt', 'is', null)
      .orderBy('sortOrder')
      .orderBy('name'),
}

export const accountGroupsQuery = {
  active: (scope = activeScope()) =>
    db
      .selectFrom('accountGroups')
      .selectAll()
      .where(scopeWhere('accountGroups', scope))
      .where('deletedAt', 'is', null)
      .orderBy('sortOrder'),
}
