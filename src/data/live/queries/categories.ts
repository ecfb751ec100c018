import { scopeWhere } from '../../access/rules'
import { db } from '../../database'
import { activeScope } from '../../scope/scope'

export const categoriesQuery = {
  /** Archived ones too. */
  active: (scope = activeScope()) =>
    db
      .selectFrom('categories')
      .selectAll()
      .where(scopeWhere('categories', scope))
      .where('deletedAt', 'is', null)
      .orderBy('sortOrder')
      .orderBy('name'),
}
