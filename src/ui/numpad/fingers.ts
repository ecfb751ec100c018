import { useRef, useState } from 'react'
import type { GestureResponderEvent, LayoutRectangle, ViewProps } from 'react-native'
import { keyAt, type NumpadKey } from './numpadKeys'

/**
 * Takes the touches of a keypad for all its keys. A finger often lands before the last one has
 * lifted, and React Native gives such a touch to the key under the first: as long as the touches
 * are the keypad's own, their places tell what each of them means. A screen reader still presses
 * the keys themselves.
 */
export function useFingers(onKey: (key: NumpadKey) => void): {
  pad: ViewProps
  /** The key under the finger that came last. */
  held: NumpadKey | null
} {
  const size = useRef<LayoutRectangle>(null)
  const holding = useRef<NumpadKey>(null)
  const [held, setHeld] = useState<NumpadKey | null>(null)
  const hold = (key: NumpadKey | null) => {
    holding.current = key
    setHeld(key)
  }
  const drop = () => hold(null)
  /** A key is typed once its finger lifts or the next one lands: a finger may also scroll the panel. */
  const type = () => {
    if (holding.current) onKey(holding.current)
    drop()
  }
  const land = ({ nativeEvent }: GestureResponderEvent) => {
    for (const { locationX, locationY } of nativeEvent.changedTouches) {
      type()
      if (size.current) hold(keyAt(locationX / size.current.width, locationY / size.current.height))
    }
  }
  return {
    held,
    pad: {
      pointerEvents: 'box-only',
      onLayout: ({ nativeEvent }) => {
        size.current = nativeEvent.layout
      },
      onTouchStart: land,
      onTouchEnd: type,
      // Where the panel scrolls Android cancels the touches, and an iPhone takes them away.
      onTouchCancel: drop,
      onStartShouldSetResponder: () => true,
      onResponderTerminate: drop,
    },
  }
}
