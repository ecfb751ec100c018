import type { ViewProps } from 'react-native'
import type { NumpadKey } from './numpadKeys'

/** In a browser each key is pressed by itself. */
export function useFingers(_onKey: (key: NumpadKey) => void): {
  pad: ViewProps
  held: NumpadKey | null
} {
  return NONE
}

const NONE = { pad: {}, held: null }
