import { Children, type ReactNode } from 'react'
import { Box, Row, type StyleProps } from '../layer'
import { config } from '../theme/kitConfig'
import { useWideWeb } from '../theme/useWideWeb'

/** Columns share a row as long as each stays wide enough for its amounts. */
const COLUMN = {
  flexGrow: 1,
  flexShrink: 1,
  flexBasis: 340,
  minWidth: 340,
} as const satisfies StyleProps

/**
 * Sections below one another that reach the edges of a phone's screen; in the wide layout they
 * stand side by side.
 */
export function Columns({ children }: { children: ReactNode }) {
  const wide = useWideWeb()
  if (!wide) return <Box marginHorizontal={-config.tokens.space.lg}>{children}</Box>
  return (
    <Row flexWrap="wrap" alignItems="flex-start" gap="$lg">
      {Children.map(children, (child) => child && <Box {...COLUMN}>{child}</Box>)}
    </Row>
  )
}
