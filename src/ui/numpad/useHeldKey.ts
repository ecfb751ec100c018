import { useRef, useState } from 'react'
import type { GestureResponderEvent, NativeTouchEvent } from 'react-native'
import type { NumpadKey } from './numpadKeys'

/**
 * The key under the finger that came last. It is typed once that finger lifts or the next one lands,
 * and not before: a finger may also scroll the panel.
 */
export function useHeldKey(
  onKey: (key: NumpadKey) => void,
  keyUnder: (touch: NativeTouchEvent, event: GestureResponderEvent) => NumpadKey | null,
) {
  const holding = useRef<{ key: NumpadKey; finger: string }>(null)
  const [held, setHeld] = useState<NumpadKey | null>(null)
  const hold = (key: NumpadKey | null, finger = '') => {
    holding.current = key && { key, finger }
    setHeld(key)
  }
  const drop = () => hold(null)
  const type = () => {
    if (holding.current) onKey(holding.current.key)
    drop()
  }
  return {
    held,
    drop,
    type,
    land(event: GestureResponderEvent) {
      for (const touch of event.nativeEvent.changedTouches) {
        type()
        hold(keyUnder(touch, event), touch.identifier)
      }
    },
    move(event: GestureResponderEvent) {
      for (const touch of event.nativeEvent.changedTouches) {
        if (touch.identifier === holding.current?.finger && !keyUnder(touch, event)) drop()
      }
    },
  }
}
