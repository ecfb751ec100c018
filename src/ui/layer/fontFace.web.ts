import type { TextStyle } from 'react-native'
import type { FontFamily } from '../theme/kitConfig'
import type { FontWeight } from '../theme/tokens'

/** The style that selects a face: in the browser one family name and a weight. */
export function fontFace(family: FontFamily, weight: FontWeight): TextStyle {
  return { fontFamily: family.web, fontWeight: weight === '700' ? '600' : weight }
}
