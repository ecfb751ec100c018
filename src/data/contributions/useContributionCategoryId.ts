import { useEffect } from 'react'
import { createStore, useStore } from '@/platform/store'
import { contributionCategoryId } from '../access/categories'
import { localOwner } from '../owner/owner'

/** The ids found so far, by owner. They never change. */
const contributionCategoryIds = createStore<ReadonlyMap<string, string>>(new Map())

/** The category that the owner's contributions to spaces are booked under; null until it is known. */
export function useContributionCategoryId(): string | null {
  const owner = useStore(localOwner)
  const ids = useStore(contributionCategoryIds)
  useEffect(() => {
    if (owner === null || contributionCategoryIds.get().has(owner)) return
    contributionCategoryId(owner).then(
      (id) => contributionCategoryIds.set(new Map(contributionCategoryIds.get()).set(owner, id)),
      () => {}, // Contributions then go without it.
    )
  }, [owner])
  return owner === null ? null : (ids.get(owner) ?? null)
}
