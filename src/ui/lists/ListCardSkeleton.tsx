import { SkeletonControl, SkeletonText } from '../states/skeletons'
import { Card } from './Card'

/** Holds the place of a card of rows under a title. */
export function ListCardSkeleton({ rows = 3 }: { rows?: number }) {
  return (
    <Card gap="$sm">
      <SkeletonText size="$label" width="35%" />
      {Array.from({ length: rows }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike and never move
        <SkeletonControl key={row} height="$touch" width="100%" />
      ))}
    </Card>
  )
}
