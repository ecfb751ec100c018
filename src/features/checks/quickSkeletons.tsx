import { Card, iconSize, SkeletonBlock, SkeletonText } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { VERDICT_COMPACT_FRAME } from '../question/VerdictCard'
import { QUICK_CARD_TEXT, type QuickCardTone, quickCardFrame } from './QuickQueryCard'

// Placeholders in the shape of the saved checks, so that nothing moves when they arrive.

/** One saved check. */
function QuickCardSkeleton({ tone = 'card' }: { tone?: QuickCardTone }) {
  return (
    <Box {...quickCardFrame(tone)}>
      <SkeletonText size={QUICK_CARD_TEXT.title} width="70%" />
      <SkeletonText size={QUICK_CARD_TEXT.category} width="45%" />
      <SkeletonText size={QUICK_CARD_TEXT.amount} width="40%" />
      <Box {...VERDICT_COMPACT_FRAME} bg="$surfaceAlt">
        <Box height={iconSize.md} />
        {/* In half a row, the amount stands below the verdict. */}
        {tone === 'well' && <SkeletonText size="$label" />}
      </Box>
    </Box>
  )
}

/** The home tab's card of saved checks. */
export function QuickBlockSkeleton() {
  return (
    <Card testID="quick-block-skeleton" gap="$md">
      <SkeletonText size="$label" width="35%" />
      <Row flexWrap="wrap" justifyContent="space-between" rowGap="$sm">
        <Box width="48%">
          <QuickCardSkeleton tone="well" />
        </Box>
        <Box width="48%">
          <QuickCardSkeleton tone="well" />
        </Box>
      </Row>
    </Card>
  )
}

/** The list of the quick tab. */
export function QuickScreenSkeleton() {
  return (
    <SkeletonBlock testID="quick-skeleton" gap="$md">
      <QuickCardSkeleton />
      <QuickCardSkeleton />
    </SkeletonBlock>
  )
}
