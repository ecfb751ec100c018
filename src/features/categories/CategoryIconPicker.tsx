/*
 * Offers the category icons in titled groups and reports the one pressed. The sheet keeps no
 * state: the caller passes the current icon, and must unmount the sheet after a choice or a close.
 */
import { useTranslation } from '@/i18n'
import { AppText, iconSize, Sheet } from '@/ui'
import { pressA11y } from '@/ui/a11y/pressA11y'
import {
  CATEGORY_ICON_GROUPS,
  type CategoryIconName,
  categoryGlyphFor,
} from '@/ui/choices/categoryIcons'
import { Box, Press, Row, useTheme } from '@/ui/layer'

/** The sheet in which a category gets its icon. */
export function CategoryIconPicker({
  value,
  onSelect,
  onClose,
}: {
  /**
   * Any string is allowed, since a stored icon may not be among the names offered; in that case no
   * cell is marked.
   */
  value: string
  onSelect: (name: CategoryIconName) => void
  /**
   * Not called on a choice, so a caller that wants the sheet gone then has to do so in its own
   * onSelect.
   */
  onClose: () => void
}) {
  const { t } = useTranslation()
  return (
    <Sheet testID="category-icon-sheet" title={t('categories.iconPickerTitle')} onClose={onClose}>
      <Box px="$lg" paddingBottom="$lg" gap="$lg">
        {CATEGORY_ICON_GROUPS.map(({ id, names }) => (
          <Box key={id} gap="$sm">
            <AppText size="$label" color="$textSecondary" role="heading" aria-level={2}>
              {t(`categoryIcons.groups.${id}`)}
            </AppText>
            <Row flexWrap="wrap" gap="$sm">
              {names.map((name) => (
                <IconCell
                  key={name}
                  name={name}
                  selected={name === value}
                  onPress={() => onSelect(name)}
                />
              ))}
            </Row>
          </Box>
        ))}
      </Box>
    </Sheet>
  )
}

function IconCell({
  name,
  selected,
  onPress,
}: {
  name: CategoryIconName
  selected: boolean
  onPress: () => void
}) {
  // The cell shows no text, so the translated name serves as its label for screen readers. The
  // selection is told there too, as the tint alone can't be heard.
  const { t } = useTranslation()
  const { color } = useTheme()
  const Icon = categoryGlyphFor(name)
  return (
    <Press
      testID={`category-icon-${name}`}
      width="$touch"
      height="$touch"
      borderRadius="$control"
      alignItems="center"
      justifyContent="center"
      bg={selected ? '$brandTint' : '$surfaceAlt'}
      pressStyle={{ opacity: 0.6 }}
      onPress={onPress}
      {...pressA11y(onPress, 'button', { selected, label: t(`categoryIcons.names.${name}`) })}
    >
      <Icon size={iconSize.md} color={color} />
    </Press>
  )
}
