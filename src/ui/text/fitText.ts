import type { TextProps } from 'react-native'

/** Makes a text keep to one line and shrink to the width, down to half its size. */
export function useFitText(fit: boolean): TextProps {
  return fit ? { numberOfLines: 1, adjustsFontSizeToFit: true, minimumFontScale: 0.5 } : {}
}
