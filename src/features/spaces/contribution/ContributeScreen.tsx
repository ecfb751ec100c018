import { mySpaceQuery } from '@/data/access/spaces'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { OverlayGone, OverlayState } from '@/shell/pages/OverlayState'
import { ContributionForm } from './ContributionForm'

/** A new contribution to the user's shared budget. */
export function ContributeScreen() {
  const spaces = useScopedQuery(mySpaceQuery)
  if (spaces.status !== 'ready') return <OverlayState state={spaces} />
  const [space] = spaces.value
  return space ? <ContributionForm key={space.id} space={space} /> : <OverlayGone />
}
