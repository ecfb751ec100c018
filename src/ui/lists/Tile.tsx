import type { Glyph } from '../choices/categoryIcons'
import { Box, useTheme } from '../layer'
import type { ThemeColors } from '../theme/tokens'
import { iconSize } from '../theme/tokens'

export type TileTone = 'default' | 'transfer' | 'income' | 'planned'

const INK: Readonly<Record<TileTone, keyof ThemeColors>> = {
  default: 'color',
  transfer: 'transferText',
  income: 'successText',
  planned: 'plannedText',
}

/** The small square with an icon at the start of a row or notice. */
export function Tile({
  icon: Icon,
  tone = 'default',
  testID,
}: {
  icon: Glyph
  tone?: TileTone
  testID?: string | undefined
}) {
  const theme = useTheme()
  return (
    <Box
      testID={testID}
      width="$tile"
      height="$tile"
      flexShrink={0}
      borderRadius="$control"
      bg="$surfaceAlt"
      alignItems="center"
      justifyContent="center"
    >
      <Icon size={iconSize.md} color={theme[INK[tone]]} />
    </Box>
  )
}
