import { Box, type BoxProps } from '../layer'
import { LIVE_REGION } from './a11y'

/** A container whose changes screen readers announce; it stands before its content does. */
export function LiveRegion(props: BoxProps) {
  return <Box {...props} {...LIVE_REGION} />
}
