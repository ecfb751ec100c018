import { mySpaceQuery } from '@/data/access/spaces'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { NotFoundState, QueryState } from '@/ui'
import { ContributionForm } from './ContributionForm'

/** A new contribution to the user's shared budget. */
export function ContributeScreen() {
  const spaces = useScopedQuery(mySpaceQuery)
  if (spaces.status !== 'ready') return <QueryState state={spaces} />
  const [space] = spaces.value
  return space ? <ContributionForm key={space.id} space={space} /> : <NotFoundState />
}
