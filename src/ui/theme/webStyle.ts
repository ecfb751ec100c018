import type { ViewStyle } from 'react-native'

interface WebOnly {
  maskImage?: string
  scrollbarWidth?: 'thin'
  scrollbarGutter?: 'stable'
  colorScheme?: 'light' | 'dark'
  overflowY?: 'hidden'
  caretColor?: string
  cursor?: string
  contain?: 'paint'
  scrollPaddingTop?: number
  scrollPaddingBottom?: number
}

/** Styles that only browsers know, in the shape React Native's types ask for; the phone drops them. */
export function webStyle(style: Omit<ViewStyle, keyof WebOnly> & WebOnly): ViewStyle {
  return style as ViewStyle
}
