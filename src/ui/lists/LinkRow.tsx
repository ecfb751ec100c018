import ChevronRight from 'lucide-react-native/icons/chevron-right'
import { Children, Fragment, isValidElement, type ReactNode } from 'react'
import type { Glyph } from '../choices/categoryIcons'
import { useTheme } from '../layer'
import { iconSize } from '../theme/tokens'
import { Card } from './Card'
import { RowDivider } from './DayList'
import { ListRow } from './ListRow'

/** A card of rows with hairlines between them. */
export function RowsCard({ children }: { children: ReactNode }) {
  return (
    <Card py="$xs">
      {Children.toArray(children).map((row, index) => (
        <Fragment key={isValidElement(row) ? row.key : index}>
          {index > 0 && <RowDivider />}
          {row}
        </Fragment>
      ))}
    </Card>
  )
}

/** A row that leads somewhere. */
export function LinkRow({
  title,
  testID,
  glyph: Icon = ChevronRight,
  onPress,
}: {
  title: string
  testID: string
  /** Tells where to; by default another screen. */
  glyph?: Glyph
  onPress: () => void
}) {
  const { textSecondary } = useTheme()
  return (
    <ListRow
      testID={testID}
      title={title}
      frame={{ alignItems: 'center' }}
      right={<Icon size={iconSize.md} color={textSecondary} />}
      onPress={onPress}
    />
  )
}
