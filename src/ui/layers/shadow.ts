import { useTheme } from '../layer'
import { shadowFloat } from '../theme/tokens'

/** Which way the shadow falls. */
type ShadowDirection = 'up' | 'down'

/** The shadow of a floating element, as the style `boxShadow` takes it. */
export function floatShadow(color: string, direction: ShadowDirection): string {
  const offset = direction === 'down' ? shadowFloat.offsetY : -shadowFloat.offsetY
  return `0px ${offset}px ${shadowFloat.blur}px ${color}`
}

/** The same in the colour of the current theme. */
export function useFloatShadow(direction: ShadowDirection): string {
  return floatShadow(useTheme().shadowFloat, direction)
}
