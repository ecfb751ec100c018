import type { ReactNode } from 'react'
import { Box, type BoxProps, Row } from '../layer'
import { useRowStacked } from '../theme/useRowStacked'

/** A label with its amount at the end of the line, or below it where there is no room for both. */
export function AmountRow({ label, children, ...row }: BoxProps & { label: ReactNode }) {
  const largeText = useRowStacked()
  return (
    <Row
      flexWrap="wrap"
      alignItems="baseline"
      justifyContent="space-between"
      columnGap="$md"
      {...row}
    >
      <Box flexGrow={1} flexShrink={1} flexBasis={largeText ? '100%' : '35%'}>
        {label}
      </Box>
      <Box marginLeft="auto" maxW="100%">
        {children}
      </Box>
    </Row>
  )
}
