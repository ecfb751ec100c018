import { Children, Fragment, isValidElement, type ReactNode } from 'react'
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

/** The rows of one day under its date. */
export function DayGroup({
  date,
  total,
  children,
}: {
  date: string
  total?: ReactNode
  children: ReactNode
}) {
  return (
    <Box>
      <Row
        testID="day-header"
        accessible
        role="heading"
        aria-level={3}
        px="$lg"
        paddingTop="$md"
        paddingBottom="$xs"
        alignItems="center"
        justifyContent="space-between"
      >
        <AppText size="$label" color="$textSecondary">
          {date}
        </AppText>
        {total}
      </Row>
      {Children.toArray(children).map((row, index) => (
        <Fragment key={isValidElement(row) ? row.key : index}>
          {index > 0 && <RowDivider />}
          <Box px="$lg">{row}</Box>
        </Fragment>
      ))}
    </Box>
  )
}
