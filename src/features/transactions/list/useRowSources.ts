import { useMemo } from 'react'
import type { AccountName } from '@/data/access/accounts'
import { NO_SPACE, spaceMembersQuery } from '@/data/access/spaces'
import { contributionSpacesQuery } from '@/data/contributions/pairs'
import { useContributionCategoryId } from '@/data/contributions/useContributionCategoryId'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { localOwner } from '@/data/owner/owner'
import type { CategoryRecord, SpaceRecord } from '@/data/schema/records'
import { useDateFormatPrefs, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import type { RowSources } from './rowText'

/** What words the transactions of a scope: its accounts and categories, and the user's space. */
export function useRowSources(
  space: SpaceRecord | null,
  accounts: readonly AccountName[],
  categories: readonly CategoryRecord[],
): RowSources {
  const { t } = useTranslation()
  const prefs = useDateFormatPrefs()
  const ownerId = useStore(localOwner)
  const contributionCategoryId = useContributionCategoryId()
  const memberLoad = useScopedQuery(spaceMembersQuery, space?.id ?? NO_SPACE)
  const pairLoad = useScopedQuery(contributionSpacesQuery)
  const members = memberLoad.status === 'ready' ? memberLoad.value : null
  const pairs = pairLoad.status === 'ready' ? pairLoad.value : null
  return useMemo(
    () => ({
      t,
      prefs,
      ownerId,
      space,
      contributionCategoryId,
      accounts: new Map(accounts.map(({ id, name }) => [id, name])),
      categories: new Map(categories.map((category) => [category.id, category])),
      members: members && new Map(members.map(({ userId, displayName }) => [userId, displayName])),
      contributionSpaces: new Map(pairs?.map(({ pair, spaceId }) => [pair, spaceId])),
    }),
    [t, prefs, ownerId, space, contributionCategoryId, accounts, categories, members, pairs],
  )
}
