import { Card, SkeletonBlock, SkeletonControl, SkeletonText } from '@/ui'
import { Row, type TextStyleToken } from '@/ui/layer'
import type { CardTone } from '@/ui/lists/Card'
import { ListCardSkeleton } from '@/ui/lists/ListCardSkeleton'
import { STAT_TILE_FRAME } from '@/ui/lists/StatTile'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { PERIOD_LIMIT_TEXT } from './PeriodFigures'

// Placeholders in the shape of what they stand for, so that nothing moves when it arrives.

/** A figure with its label in one row. */
export function SkeletonFigureRow({
  label,
  value,
}: {
  label: TextStyleToken
  value: TextStyleToken
}) {
  return (
    <Row justifyContent="space-between">
      <SkeletonText size={label} width="40%" />
      <SkeletonText size={value} width="25%" />
    </Row>
  )
}

/** A figure's tile. */
export function StatTileSkeleton({ value, tone }: { value: TextStyleToken; tone?: CardTone }) {
  // A basis of 0 with equal growth gives the tiles in a row the same width whatever they hold, and
  // the minimum of 0 lets them shrink. The frame is spread last, so its values win over the ones
  // above.
  return (
    <Card
      tone={tone ?? 'surface'}
      flexGrow={1}
      flexShrink={1}
      flexBasis={0}
      minWidth={0}
      {...STAT_TILE_FRAME}
    >
      <SkeletonText size="$caption" width="50%" />
      <SkeletonText size={value} width="70%" />
    </Card>
  )
}

/** The limit card of the phone layout. */
function PeriodLimitCardSkeleton() {
  // One element can stand in three places, as it holds no state.
  const figure = (
    <SkeletonFigureRow label={PERIOD_LIMIT_TEXT.figureLabel} value={PERIOD_LIMIT_TEXT.figure} />
  )
  return (
    <Card testID="period-limit-skeleton" gap="$md">
      <Row alignItems="center" justifyContent="space-between">
        <SkeletonText size={PERIOD_LIMIT_TEXT.title} width="40%" />
        <SkeletonControl height="$touch" width="20%" />
      </Row>
      <SkeletonText size={PERIOD_LIMIT_TEXT.value} width="45%" />
      <SkeletonControl height="$track" width="100%" />
      {figure}
      {figure}
      {figure}
    </Card>
  )
}

/** The budget tab. */
export function BudgetSkeleton() {
  // The hook runs on each render, as the condition itself is always evaluated; keep it ahead of
  // the returns.
  if (useWideWeb()) {
    return (
      <SkeletonBlock testID="budget-skeleton" gap="$xl">
        <Row gap="$lg">
          <StatTileSkeleton value={PERIOD_LIMIT_TEXT.tile} />
          <StatTileSkeleton value={PERIOD_LIMIT_TEXT.tile} />
          <StatTileSkeleton value={PERIOD_LIMIT_TEXT.tile} tone="hero" />
          <StatTileSkeleton value={PERIOD_LIMIT_TEXT.tile} />
        </Row>
        <ListCardSkeleton />
      </SkeletonBlock>
    )
  }
  return (
    <SkeletonBlock testID="budget-skeleton">
      <PeriodLimitCardSkeleton />
      <SkeletonControl height="$touch" width="100%" />
      <Card>
        <SkeletonFigureRow label="$label" value="$moneyS" />
      </Card>
      <ListCardSkeleton />
    </SkeletonBlock>
  )
}
