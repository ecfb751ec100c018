import { Card, SkeletonBlock, SkeletonControl, SkeletonText } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { ListCardSkeleton } from '@/ui/lists/ListCardSkeleton'
import { STAT_TILE_FRAME } from '@/ui/lists/StatTile'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { QuickBlockSkeleton } from '../checks/quickSkeletons'
import { homeHeroShape } from './homeHeroShape'

// Placeholders in the shape of the home tab, so that nothing moves when its figures arrive.

/** The card that tells how much may be spent per day. */
function HomeHeroSkeleton({ tile = false }: { tile?: boolean }) {
  const shape = homeHeroShape(tile)
  return (
    <Card tone="hero" testID="home-hero-skeleton" {...shape.frame}>
      <SkeletonText size={shape.eyebrow} width="50%" />
      <SkeletonText size={shape.pace} width="60%" />
      <SkeletonText size={shape.free} width="45%" />
      <SkeletonControl height={shape.button} width="45%" />
    </Card>
  )
}

/** The card of what all accounts hold. */
function BalanceSkeleton({ tile = false }: { tile?: boolean }) {
  return (
    <Card testID="home-balance-skeleton" gap="$xs" {...(tile && STAT_TILE_FRAME)}>
      <SkeletonText size={tile ? '$caption' : '$label'} width="40%" />
      <SkeletonText size="$moneyL" width="55%" />
      <SkeletonText size="$bodyS" width="30%" />
    </Card>
  )
}

/** The home tab. */
export function HomeSkeleton() {
  if (useWideWeb()) {
    return (
      <SkeletonBlock testID="home-skeleton" gap="$xl">
        <Row gap="$lg">
          <Box flex={3}>
            <HomeHeroSkeleton tile />
          </Box>
          <Box flex={2}>
            <BalanceSkeleton tile />
          </Box>
        </Row>
        <Row gap="$lg" alignItems="flex-start">
          <Box flex={3}>
            <ListCardSkeleton rows={4} />
          </Box>
          <Box flex={2}>
            <QuickBlockSkeleton />
          </Box>
        </Row>
      </SkeletonBlock>
    )
  }
  return (
    <SkeletonBlock testID="home-skeleton">
      <HomeHeroSkeleton />
      <QuickBlockSkeleton />
      <BalanceSkeleton />
      <ListCardSkeleton />
    </SkeletonBlock>
  )
}
