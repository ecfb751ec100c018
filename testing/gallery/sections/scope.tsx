import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { Box } from '@/ui/layer'
import { ClosedSpaceNotice } from '@/ui/scope/ClosedSpaceNotice'
import { ScopeLoading } from '@/ui/scope/ScopeLoading'
import type { SpaceView } from '@/ui/scope/useSpaceView'
import { SkeletonBlock, SkeletonText } from '@/ui/states/skeletons'
import type { Section } from '../Gallery'

const NOW = new Date(2026, 11, 17)

const VIEW: SpaceView = {
  scope: PERSONAL_SCOPE,
  space: {
    id: 'home',
    ownerUserId: 'me',
    name: 'Home and family',
    currency: 'EUR',
    createdAt: NOW,
    updatedAt: NOW,
    deletedAt: null,
  },
  ready: true,
  closed: null,
  state: null,
}

export const scope: readonly Section[] = [
  {
    name: 'scope',
    content: (
      <Box gap="$lg">
        <Box height={220}>
          <ScopeLoading
            view={VIEW}
            state={{ status: 'loading', since: 0 }}
            skeleton={
              <SkeletonBlock>
                <SkeletonText size="$titleM" />
                <SkeletonText size="$moneyL" width="40%" />
              </SkeletonBlock>
            }
          />
        </Box>
        <Box height={560}>
          <ClosedSpaceNotice closed={{ spaceId: 'flat', name: 'Our flat', unsent: true }} />
        </Box>
      </Box>
    ),
  },
]
