import { db } from '../database'
import { hasCurrency, intactOnly } from '../money/intact'
import { ownerId } from '../owner/owner'
import { liveSpaceIds } from './rules'

export const mySpaceQuery = () =>
  db
    .selectFrom('spaces')
    .selectAll()
    .where('deletedAt', 'is', null)
    .where('id', 'in', liveSpaceIds())

/** An id that no space has: asks `spaceMembersQuery` for nobody. */
export const NO_SPACE = '00000000-0000-4000-8000-000000000000'

/** In the order in which they joined; former members too, as long as the owner is one. */
export const spaceMembersQuery = (spaceId: string) =>
  db
    .selectFrom('spaceMembers')
    .selectAll()
    .where('spaceId', '=', spaceId)
    .where('deletedAt', 'is', null)
    .where('spaceId', 'in', liveSpaceIds())
    .orderBy('joinedAt')

/** The accounts of all the owner's spaces, each with its space and the day the owner joined. */
export const spaceAccountsQuery = () =>
  intactOnly(
    db
      .selectFrom('accounts')
      .innerJoin('spaces', 'spaces.id', 'accounts.spaceId')
      .innerJoin('spaceMembers', (join) =>
        join
          .onRef('spaceMembers.spaceId', '=', 'accounts.spaceId')
          .on('spaceMembers.userId', '=', ownerId())
          // Whoever has left and come back has two memberships.
          .on('spaceMembers.revokedAt', 'is', null)
          .on('spaceMembers.deletedAt', 'is', null),
      )
      .select([
        'accounts.id',
        'accounts.name',
        'accounts.currency',
        'accounts.archived',
        'spaces.id as spaceId',
        'spaces.name as spaceName',
        'spaces.currency as spaceCurrency',
        'spaceMembers.joinedAt',
        'spaceMembers.joinedDay',
      ])
      .where('accounts.deletedAt', 'is', null)
      .where('spaces.deletedAt', 'is', null)
      .orderBy('accounts.sortOrder')
      .orderBy('accounts.name'),
    hasCurrency,
  )
