import Check from 'lucide-react-native/icons/check'
import { useId, useState } from 'react'
import type { CategoryRecord } from '@/data/schema/records'
import { pressA11y } from '../a11y/pressA11y'
import { ChoiceGroup } from '../controls/ChoiceGroup'
import { Box, Press, Row, type StyleProps, useTheme } from '../layer'
import { AppText } from '../text/AppText'
import { hyphenationProps } from '../text/hyphenation'
import { config } from '../theme/kitConfig'
import { borderWidth, iconSize } from '../theme/tokens'
import { useWideWeb } from '../theme/useWideWeb'
import { CategoryLabel } from './CategoryLabel'
import { categoryGridColumns, chunkRows } from './categoryGrid'

export type CategoryChoice = Pick<CategoryRecord, 'id' | 'name' | 'icon' | 'type' | 'description'>

/** The share of a row that a cell takes, and an empty place beside it. */
const CELL: StyleProps = {
  flexGrow: 1,
  flexBasis: 0,
  minWidth: 0,
  px: '$sm',
  borderWidth: borderWidth.hairline,
}

function CategoryCell({
  category,
  selected,
  onPress,
  testID,
}: {
  category: CategoryChoice
  selected: boolean
  onPress: () => void
  testID: string
}) {
  const { color } = useTheme()
  const hintId = useId()
  const { name, description } = category
  return (
    <Press
      testID={testID}
      {...CELL}
      flexDirection="row"
      alignItems="center"
      gap="$xs"
      py="$xs"
      minHeight="$chip"
      borderRadius="$chip"
      {...(selected
        ? { bg: '$brandTint', borderColor: '$transparent' }
        : { bg: '$transparent', borderColor: '$inputBorder', pressStyle: { opacity: 0.6 } })}
      onPress={onPress}
      aria-describedby={description ? hintId : undefined}
      {...pressA11y(onPress, 'radio', {
        checked: selected,
        selected,
        label: name,
        hint: description ?? undefined,
      })}
    >
      <Box testID={`${testID}-check`} flexShrink={0}>
        {selected && <Check size={iconSize.md} color={color} />}
      </Box>
      <CategoryLabel.Icon icon={category.icon} type={category.type} testID={`${testID}-icon`} />
      <Box flex={1} minWidth={0}>
        <AppText testID={`${testID}-name`} size="$label" numberOfLines={2} {...hyphenationProps()}>
          {name}
        </AppText>
        {description ? (
          <AppText
            testID={`${testID}-hint`}
            id={hintId}
            size="$caption"
            color="$textSecondary"
            numberOfLines={1}
          >
            {description}
          </AppText>
        ) : null}
      </Box>
    </Press>
  )
}

/** A grid from which one category is chosen. */
export function CategoryPicker({
  categories,
  value,
  onChange,
  testIDPrefix = 'category-pick',
}: {
  categories: readonly CategoryChoice[]
  value: string | null | undefined
  onChange: (id: string) => void
  testIDPrefix?: string
}) {
  const [width, setWidth] = useState(0)
  const adaptive = useWideWeb()
  const columns = categoryGridColumns(width, config.tokens.space.sm, adaptive)
  return (
    <ChoiceGroup
      testID={`${testIDPrefix}-grid`}
      gap="$sm"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      {chunkRows(categories, columns).map((row, index) => (
        <Row key={row[0]?.id} testID={`${testIDPrefix}-row-${index}`} gap="$sm">
          {row.map((category) => (
            <CategoryCell
              key={category.id}
              testID={`${testIDPrefix}-${category.id}`}
              category={category}
              selected={category.id === value}
              onPress={() => onChange(category.id)}
            />
          ))}
          {/* Empty places keep the last row's cells as wide as those above. */}
          {Array.from({ length: columns - row.length }, (_, place) => `spacer-${place}`).map(
            (key) => (
              <Box
                key={key}
                testID={`${testIDPrefix}-spacer`}
                {...CELL}
                borderColor="$transparent"
              />
            ),
          )}
        </Row>
      ))}
    </ChoiceGroup>
  )
}
