import type { TextStyle } from 'react-native'
import type { FontFamily } from '../theme/kitConfig'
import type { FontWeight } from '../theme/tokens'

/** The style that selects a face. No weight beside it: Android would draw a false bold. */
export function fontFace(family: FontFamily, weight: FontWeight): TextStyle {
  return { fontFamily: family.faces[weight] }
}
