import { A11Y_HIDDEN } from '../a11y/a11y'
import { Box, Row, type TextSize, useTheme } from '../layer'
import { AppText } from '../text/AppText'
import { hyphenationProps } from '../text/hyphenation'
import { iconSize } from '../theme/tokens'
import { type CategoryType, categoryGlyphFor, type Glyph } from './categoryIcons'

type Tone = 'default' | 'secondary'

interface IconProps {
  /** The stored icon name; anything else draws the type's own icon. */
  icon?: string | null | undefined
  type?: CategoryType | null | undefined
  /** Drawn instead of the category's icon. */
  glyph?: Glyph | undefined
  tone?: Tone
  testID?: string | undefined
}

/** The icon alone; screen readers get the name only. */
function CategoryIcon({ icon, type, glyph, tone = 'default', testID }: IconProps) {
  const theme = useTheme()
  const Drawn = glyph ?? categoryGlyphFor(icon, type)
  return (
    <Box testID={testID} flexShrink={0} {...A11Y_HIDDEN}>
      <Drawn size={iconSize.md} color={tone === 'default' ? theme.color : theme.textSecondary} />
    </Box>
  )
}

interface NameProps {
  size?: TextSize
  tone?: Tone
  numberOfLines?: number
  hyphenate?: boolean
}

/** The name alone, cut at its end when it is too long. */
function CategoryName({
  size = '$body',
  tone = 'default',
  numberOfLines = 1,
  hyphenate = false,
  children,
}: NameProps & { children: string }) {
  return (
    <AppText
      size={size}
      color={tone === 'default' ? '$color' : '$textSecondary'}
      numberOfLines={numberOfLines}
      ellipsizeMode="tail"
      flexShrink={1}
      minWidth={0}
      {...(hyphenate && hyphenationProps())}
    >
      {children}
    </AppText>
  )
}

function IconAndName({
  name,
  flex,
  testID,
  icon,
  type,
  glyph,
  tone,
  ...text
}: IconProps & NameProps & { name: string; flex?: number }) {
  return (
    <Row
      testID={testID}
      alignItems="center"
      gap="$sm"
      flexShrink={1}
      minWidth={0}
      // Where a column doesn't stretch its content, browsers would let a long name run out of it.
      maxW="100%"
      flex={flex}
    >
      <CategoryIcon
        icon={icon}
        type={type}
        glyph={glyph}
        tone={tone}
        testID={testID && `${testID}-icon`}
      />
      <CategoryName tone={tone} {...text}>
        {name}
      </CategoryName>
    </Row>
  )
}

/** How a category is shown everywhere: its icon and its name. */
export const CategoryLabel = Object.assign(IconAndName, { Icon: CategoryIcon, Name: CategoryName })
