import type { ReactNode } from 'react'
import { Box, type BoxProps } from '../layer'

/** A container whose changes screen readers announce; it stands before its content does. */
export function LiveRegion(props: BoxProps) {
  // Android would else leave out a view that only groups others, and with it the region.
  return <Box {...props} aria-live="polite" collapsable={false} />
}

/** What a text does to be heard in a live region, where the system itself doesn't see to it. */
export const useAnnounced = (_content: ReactNode): void => {}
