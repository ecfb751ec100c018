import type { screen } from '@testing-library/react-native'
import { StyleSheet, type ViewStyle } from 'react-native'

type Element = ReturnType<typeof screen.getByTestId>

export const styleOf = ({ props }: Element): ViewStyle => StyleSheet.flatten(props.style) ?? {}

/** The views around an element, the nearest first. */
export const around = ({ parent }: Element): Element[] =>
  parent ? [parent, ...around(parent)] : []

const length = (value: unknown) => (typeof value === 'number' ? value : 0)

/** How much the views around an element leave free at its side. */
export function roomAt(side: 'Left' | 'Right' | 'Bottom', element: Element): number {
  const { parent } = element
  if (!parent) return 0
  const style = styleOf(parent)
  // Paddings don't count for what has a place of its own.
  const padding = styleOf(element).position === 'absolute' ? 0 : length(style[`padding${side}`])
  return padding + length(style[`margin${side}`]) + roomAt(side, parent)
}
