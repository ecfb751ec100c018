import type { SpaceRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { Box } from '@/ui/layer'
import { ClosedSpaceNotice } from '@/ui/scope/ClosedSpaceNotice'
import { ScopeScreen } from '@/ui/scope/ScopeScreen'
import type { SpaceView } from '@/ui/scope/useSpaceView'
import { SkeletonBlock, SkeletonText } from '@/ui/states/skeletons'
import type { Section } from '../Gallery'

const NOW = new Date(2026, 11, 17)

const HOME: SpaceRecord = {
  id: 'home',
  ownerUserId: 'me',
  name: 'Home and family',
  currency: 'EUR',
  createdAt: NOW,
  updatedAt: NOW,
  deletedAt: null,
}

const VIEW: SpaceView = {
  scope: PERSONAL_SCOPE,
  space: HOME,
  closed: null,
  load: { status: 'ready', value: [HOME] },
}

export const scope: readonly Section[] = [
  {
    name: 'scope',
    content: (
      <Box gap="$lg">
        <Box height={220}>
          <ScopeScreen
            name="held"
            view={VIEW}
            load={{ status: 'loading', since: 0 }}
            skeleton={
              <SkeletonBlock>
                <SkeletonText size="$titleM" />
                <SkeletonText size="$moneyL" width="40%" />
              </SkeletonBlock>
            }
          >
            {() => null}
          </ScopeScreen>
        </Box>
        <Box height={560}>
          <ClosedSpaceNotice closed={{ spaceId: 'flat', name: 'Our flat', unsent: true }} />
        </Box>
      </Box>
    ),
  },
]
