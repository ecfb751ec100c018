import { type ComponentProps, memo, type ReactNode } from 'react'
import { Box } from '@/ui/layer'
import { DayRow } from '@/ui/lists/DayList'
import { borderWidth } from '@/ui/theme/tokens'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { DayTitle } from './DayTitle'
import { TransactionRow, type TransactionRowProps } from './TransactionRow'
import { TransactionTableRow } from './TransactionTableRow'

// The list forms one card, though its rows come and go as they are scrolled: each draws its piece.

/** A piece of the card; `top` and `bottom` say whether the card ends there. */
export function CardPart({
  top = false,
  bottom = false,
  testID,
  children,
}: {
  top?: boolean
  bottom?: boolean
  testID?: string
  children: ReactNode
}) {
  const radius = useWideWeb() ? '$control' : '$card'
  return (
    <Box
      testID={testID}
      bg="$surface"
      overflow={top || bottom ? 'hidden' : 'visible'}
      {...(top && { borderTopLeftRadius: radius, borderTopRightRadius: radius })}
      {...(bottom && { borderBottomLeftRadius: radius, borderBottomRightRadius: radius })}
    >
      {children}
    </Box>
  )
}

/** The upper end of the card in the wide layout, which holds the filter. */
export function TableTop({ toolbar, children }: { toolbar: ReactNode; children: ReactNode }) {
  return (
    <CardPart top testID="tx-list-card">
      <Box
        testID="tx-list-toolbar"
        p="$md"
        borderBottomWidth={borderWidth.hairline}
        borderBottomColor="$hairline"
      >
        {toolbar}
      </Box>
      {children}
    </CardPart>
  )
}

export const ListedDay = memo(function ListedDay({
  first,
  ...title
}: ComponentProps<typeof DayTitle> & { first: boolean }) {
  // In the wide layout the card begins above its first day.
  const top = !useWideWeb() && first
  return (
    <CardPart top={top}>
      <DayTitle level={2} {...title} />
    </CardPart>
  )
})

/** One row in its place: first of its day, or last of the list. */
export const ListedRow = memo(function ListedRow({
  first,
  last,
  ...row
}: TransactionRowProps & { first: boolean; last: boolean }) {
  return (
    <CardPart bottom={last}>
      {useWideWeb() ? (
        <TransactionTableRow {...row} />
      ) : (
        <DayRow first={first}>
          <TransactionRow {...row} />
        </DayRow>
      )}
    </CardPart>
  )
})
