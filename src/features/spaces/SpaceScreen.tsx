import type { ReactNode } from 'react'
import { NO_SPACE, spaceMembersQuery } from '@/data/access/spaces'
import { all } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { openBudget } from '@/shell/navigation/budget'
import { InOverlay } from '@/shell/pages/OverlayState'
import { QueryState, SkeletonBlock, SkeletonControl, SkeletonText } from '@/ui'
import { Box } from '@/ui/layer'
import { ListCardSkeleton } from '@/ui/lists/ListCardSkeleton'
import { ClosedSpaceNotice } from '@/ui/scope/ClosedSpaceNotice'
import { useSpaceView } from '@/ui/scope/useSpaceView'
import { SpaceDetails } from './SpaceDetails'
import { SpaceIntro } from './SpaceIntro'

/** The user's shared budget, or the way into one. */
export function SpaceScreen() {
  const { space, closed, load: spaces } = useSpaceView()
  const members = useScopedQuery(spaceMembersQuery, space?.id ?? NO_SPACE)
  if (closed) {
    return (
      <Page>
        <ClosedSpaceNotice closed={closed} onPersonal={openBudget} />
      </Page>
    )
  }

  const load = all(spaces, members)
  if (load.status !== 'ready') {
    return (
      <Page>{load.status === 'loading' ? <SpaceSkeleton /> : <QueryState state={load} />}</Page>
    )
  }
  if (!space) return <SpaceIntro />
  const present = load.value[1].filter(({ revokedAt }) => revokedAt === null)
  return (
    <Page>
      <SpaceDetails key={space.id} space={space} members={present} />
    </Page>
  )
}

const Page = ({ children }: { children: ReactNode }) => (
  <InOverlay variant="back">{children}</InOverlay>
)

function SpaceSkeleton() {
  return (
    <Box flex={1} bg="$background" p="$lg">
      <SkeletonBlock testID="space-skeleton">
        <SkeletonText size="$titleL" width="55%" />
        <SkeletonText size="$label" width="30%" />
        <SkeletonControl height="$touch" width="100%" />
        <ListCardSkeleton rows={2} />
      </SkeletonBlock>
    </Box>
  )
}
