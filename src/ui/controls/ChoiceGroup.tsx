import { useRef } from 'react'
import type { View } from 'react-native'
import { useChoiceStops } from '../a11y/choiceStops'
import { Box, type BoxProps } from '../layer'

/** Holds choices of which one is taken: one stop for the Tab key, with the arrow keys inside. */
export function ChoiceGroup(props: BoxProps) {
  const group = useRef<View>(null)
  return <Box ref={group} role="radiogroup" {...useChoiceStops(group)} {...props} />
}
