export {
  Box,
  type BoxProps,
  INNER_RING,
  Input,
  type InputProps,
  Press,
  type PressProps,
  Row,
  Scroll,
  type ScrollProps,
  Spinner,
  Txt,
  type TxtProps,
} from './elements'
export { ScrollAround, useInSight, useOnTop } from './inSight'
export { isWithin, unlessStray } from './strayPress'
export type {
  ColorToken,
  SizeToken,
  SpaceToken,
  StyleProps,
  TextSize,
  TextStyleProps,
  TextStyleToken,
} from './style'
export { textStyleOf } from './style'
export { isDark, KitProvider, Theme, useTheme } from './theme'
