import { pressA11y } from '../a11y/pressA11y'
import { ChoiceGroup } from '../controls/ChoiceGroup'
import { Box, Press, Row } from '../layer'
import { FittedText } from '../text/FittedText'

interface SelectItem<Id extends string> {
  readonly id: Id
  readonly label: string
  readonly disabled?: boolean
}

function SelectGridCell({
  item: { id, label, disabled = false },
  selected,
  onPress,
}: {
  item: SelectItem<string>
  selected: boolean
  onPress: () => void
}) {
  const press = disabled ? undefined : onPress
  const ink = selected ? '$onBrandFill' : '$color'
  return (
    <Press
      testID={`select-${id}`}
      flex={1}
      alignItems="center"
      justifyContent="center"
      borderRadius="$control"
      py="$md"
      px="$xs"
      bg={selected ? '$brand' : '$surface'}
      pressStyle={{ opacity: 0.85 }}
      onPress={press}
      {...pressA11y(press, 'radio', { checked: selected })}
    >
      <FittedText size="$label" color={disabled ? '$textTertiary' : ink}>
        {label}
      </FittedText>
    </Press>
  )
}

/** A grid of cells of which one is chosen, for short fixed lists. */
export function SelectGrid<Id extends string>({
  items,
  value,
  onChange,
  columns = 3,
}: {
  items: readonly SelectItem<Id>[]
  value: Id
  onChange: (id: Id) => void
  columns?: number
}) {
  const rows = Math.ceil(items.length / columns)
  return (
    <ChoiceGroup gap="$xs">
      {range(rows).map((row) => (
        <Row key={row} gap="$xs">
          {range(columns).map((column) => {
            const item = items[row * columns + column]
            // An empty box keeps the cells of a short last row as wide as their column.
            if (!item) return <Box key={column} flex={1} px="$xs" />
            return (
              <SelectGridCell
                key={item.id}
                item={item}
                selected={item.id === value && !item.disabled}
                onPress={() => onChange(item.id)}
              />
            )
          })}
        </Row>
      ))}
    </ChoiceGroup>
  )
}

const range = (length: number) => Array.from({ length }, (_, index) => index)
