import { Children, type ReactNode } from 'react'
import { Box, Row } from '../layer'
import { useWideWeb } from '../theme/useWideWeb'

/**
 * The buttons that end a sheet or a form, the main one first. On phones it has a line of its own and
 * the others share the next; in the wide layout all stand in one row, with the main one at its end.
 */
export function Buttons({ children }: { children: ReactNode }) {
  const wide = useWideWeb()
  if (wide) {
    return (
      <Row flexDirection="row-reverse" flexWrap="wrap" gap="$sm">
        {children}
      </Row>
    )
  }
  const [main, ...others] = Children.toArray(children)
  return (
    <Box gap="$sm">
      {main}
      {others.length > 0 && (
        <Row flexWrap="wrap" gap="$sm">
          {Children.map(others, (button) => (
            <Box flexGrow={1} flexBasis={0} minWidth="40%">
              {button}
            </Box>
          ))}
        </Row>
      )}
    </Box>
  )
}
