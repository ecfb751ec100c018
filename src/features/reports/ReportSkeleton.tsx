import { Card, SkeletonBlock, SkeletonText } from '@/ui'
import { Row } from '@/ui/layer'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { SkeletonFigureRow, StatTileSkeleton } from '../budget/skeletons'
import { REPORT_TEXT } from './ReportLines'

/** Holds the place of a report in its shape. */
export function ReportSkeleton() {
  const line = <SkeletonFigureRow label={REPORT_TEXT.label} value={REPORT_TEXT.figure} />
  return (
    <SkeletonBlock testID="report-skeleton">
      {useWideWeb() ? (
        <Row gap="$lg">
          <StatTileSkeleton value={REPORT_TEXT.tile} />
          <StatTileSkeleton value={REPORT_TEXT.tile} />
          <StatTileSkeleton value={REPORT_TEXT.tile} />
        </Row>
      ) : (
        <Card gap="$md">
          <SkeletonText size={REPORT_TEXT.title} width="30%" />
          {line}
          <SkeletonText size="$caption" width="50%" />
          {line}
          <SkeletonFigureRow label={REPORT_TEXT.label} value={REPORT_TEXT.net} />
        </Card>
      )}
      <Card gap="$md">
        <SkeletonText size={REPORT_TEXT.title} width="35%" />
        {line}
        {line}
      </Card>
    </SkeletonBlock>
  )
}
