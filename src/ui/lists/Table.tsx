import type { ReactNode } from 'react'
import { pressA11y } from '../a11y/pressA11y'
import { Box, INNER_RING, Press, Row } from '../layer'
import { AppText } from '../text/AppText'
import { borderWidth } from '../theme/tokens'

export interface TableColumn<Key extends string = string> {
  readonly key: Key
  readonly title: string
  /** The share of the row's width. */
  readonly flex: number
  /** Lines the column up at its end. */
  readonly numeric?: boolean
}

/** The frame of a table; `flat` where it stands inside another card. */
export function Table({
  testID,
  flat = false,
  children,
}: {
  testID?: string
  flat?: boolean
  children: ReactNode
}) {
  return (
    <Box
      testID={testID}
      {...(!flat && { bg: '$surface', borderRadius: '$card', overflow: 'hidden' })}
    >
      {children}
    </Box>
  )
}

/** What a row needs to know of a column. */
type Place<Key extends string = string> = Omit<TableColumn<Key>, 'title'>

function Cell({ column, children }: { column: Place; children: ReactNode }) {
  return (
    <Box
      flexGrow={column.flex}
      flexShrink={1}
      flexBasis={0}
      minWidth={0}
      alignItems={column.numeric ? 'flex-end' : 'flex-start'}
    >
      {children}
    </Box>
  )
}

export function TableHeader({ columns }: { columns: readonly TableColumn[] }) {
  return (
    <Row
      px="$md"
      py="$sm"
      gap="$md"
      borderBottomWidth={borderWidth.hairline}
      borderBottomColor="$hairline"
    >
      {columns.map((column) => (
        <Cell key={column.key} column={column}>
          <AppText size="$label" color="$textSecondary" numberOfLines={1}>
            {column.title}
          </AppText>
        </Cell>
      ))}
    </Row>
  )
}

/** A heading between groups of rows. */
export function TableGroupRow({
  title,
  total,
  testID,
}: {
  title: string
  total?: ReactNode
  testID?: string
}) {
  return (
    <Row
      testID={testID}
      px="$md"
      paddingTop="$sm"
      paddingBottom="$xs"
      gap="$md"
      alignItems="center"
      justifyContent="space-between"
    >
      <AppText size="$label" color="$textSecondary">
        {title}
      </AppText>
      {total}
    </Row>
  )
}

/** One row; a column without content stays as wide as it is. */
export function TableRow<Key extends string>({
  columns,
  cells,
  onPress,
  a11yLabel,
  testID,
}: {
  columns: readonly Place<Key>[]
  cells: { readonly [Name in Key]?: ReactNode }
  onPress?: (() => unknown) | undefined
  /** Read out in place of the cells. */
  a11yLabel?: string
  testID?: string
}) {
  return (
    <Press
      testID={testID}
      flexDirection="row"
      alignItems="center"
      px="$md"
      py="$sm"
      gap="$md"
      minHeight="$chip"
      borderTopWidth={borderWidth.hairline}
      borderTopColor="$hairline"
      hoverStyle={{ bg: '$surfaceAlt' }}
      pressStyle={{ bg: '$brandTint' }}
      // The table clips to its corners, so the ring has to lie inside.
      focusStyle={INNER_RING}
      onPress={onPress}
      accessible={a11yLabel ? true : undefined}
      aria-label={a11yLabel}
      {...pressA11y(onPress)}
    >
      {columns.map((column) => (
        <Cell key={column.key} column={column}>
          {cells[column.key]}
        </Cell>
      ))}
    </Press>
  )
}
