import type { ReactNode } from 'react'
import { Box, type BoxProps, Row } from '../layer'
import { AppText } from '../text/AppText'

/** A card of rows. */
export function DayList(props: BoxProps) {
  return <Box bg="$surface" borderRadius="$card" overflow="hidden" {...props} />
}

/** The hairline between two rows. */
export function RowDivider() {
  return <Box height={1} bg="$hairline" />
}

/** The heading of a day, with what it brought or cost. */
export function DayHeading({
  date,
  total,
  level = 3,
}: {
  date: string
  total?: ReactNode
  /** One below the heading that the days stand under. */
  level?: number
}) {
  return (
    <Row
      testID="day-header"
      accessible
      role="heading"
      aria-level={level}
      px="$lg"
      paddingTop="$md"
      paddingBottom="$xs"
      flexWrap="wrap"
      alignItems="center"
      justifyContent="space-between"
      columnGap="$md"
    >
      <AppText size="$label" color="$textSecondary">
        {date}
      </AppText>
      {total}
    </Row>
  )
}

/** The place of one row; a line parts it from the one above. */
export function DayRow({ first, children }: { first: boolean; children: ReactNode }) {
  return (
    <>
      {!first && <RowDivider />}
      <Box px="$lg">{children}</Box>
    </>
  )
}
