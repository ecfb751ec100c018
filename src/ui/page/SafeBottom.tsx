import type { ReactNode } from 'react'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Box } from '../layer'

/** Ends a screen, or a stack of them, above the phone's own bar. */
export function SafeBottom({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets()
  return (
    <Box flex={1} style={{ paddingBottom: bottom }}>
      {children}
    </Box>
  )
}
