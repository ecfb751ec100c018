import { type TextProps, useWindowDimensions } from 'react-native'

const SMALLEST = 0.5

/** Makes a text keep to one line and shrink to the width, down to half its size. */
export function useFitText(fit: boolean): TextProps {
  const { fontScale } = useWindowDimensions()
  // Half of the size that it has without the system's enlargement: an amount must not be cut.
  const minimumFontScale = SMALLEST / Math.max(1, fontScale)
  return fit ? { numberOfLines: 1, adjustsFontSizeToFit: true, minimumFontScale } : {}
}
