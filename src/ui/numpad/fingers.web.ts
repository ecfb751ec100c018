import type { RefObject } from 'react'
import type { View, ViewProps } from 'react-native'
import type { NumpadKey } from './numpadKeys'

/** In a browser each key is pressed by itself. */
export function useFingers(_onKey: (key: NumpadKey) => void): {
  pad: ViewProps
  first?: RefObject<View | null>
  held: NumpadKey | null
} {
  return NONE
}

const NONE = { pad: {}, held: null }
