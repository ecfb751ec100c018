import type { ReactNode } from 'react'
import { Button } from '../controls/Button'
import { Box, Row } from '../layer'

/** A row of several lines that are read out as one, and what can be done to it. */
export function ActionRow({
  testID,
  spoken,
  children,
  action,
}: {
  testID: string
  spoken: string
  children: ReactNode
  action?: { testID: string; label: string; spoken: string; onPress: () => void } | false
}) {
  return (
    <Row testID={testID} alignItems="center" gap="$md" py="$md">
      <Box flex={1} gap="$xs" accessible role="group" aria-label={spoken}>
        {children}
      </Box>
      {action && (
        <Button
          testID={action.testID}
          variant="text"
          aria-label={action.spoken}
          onPress={action.onPress}
        >
          {action.label}
        </Button>
      )}
    </Row>
  )
}
