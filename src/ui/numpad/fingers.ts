import { type RefObject, useEffect, useRef, useState } from 'react'
import {
  AccessibilityInfo,
  type GestureResponderEvent,
  type LayoutRectangle,
  type NativeTouchEvent,
  type View,
  type ViewProps,
} from 'react-native'
import { createStore, useStore } from '@/platform/store'
import { focusForReader } from '../a11y/focusForReader'
import { keyAt, type NumpadKey } from './numpadKeys'

/** Whether VoiceOver or TalkBack is on. */
const screenReader = createStore(false)
AccessibilityInfo.isScreenReaderEnabled().then(screenReader.set)
AccessibilityInfo.addEventListener('screenReaderChanged', screenReader.set)

/**
 * Takes the touches of a keypad for all its keys. A finger often lands before the last one has
 * lifted, and React Native gives such a touch to the key under the first: as long as the touches
 * are the keypad's own, their places tell what each of them means. A screen reader gets the keys
 * themselves: TalkBack finds nothing under a finger where a view keeps touches from what it holds.
 */
export function useFingers(onKey: (key: NumpadKey) => void): {
  pad: ViewProps
  /** For the first key: screen readers are led to it, as nobody else has to look for the keypad. */
  first?: RefObject<View | null>
  /** The key under the finger that came last. */
  held: NumpadKey | null
} {
  const read = useStore(screenReader)
  const first = useRef<View>(null)
  useEffect(() => focusForReader(first), [])

  const size = useRef<LayoutRectangle>(null)
  /** The keypad's corner, in the coordinates that all touches share. */
  const corner = useRef<{ x: number; y: number }>(null)
  const holding = useRef<{ key: NumpadKey; finger: string }>(null)
  const [held, setHeld] = useState<NumpadKey | null>(null)
  const hold = (key: NumpadKey | null, finger = '') => {
    holding.current = key && { key, finger }
    setHeld(key)
  }
  const drop = () => hold(null)
  /** A key is typed once its finger lifts or the next one lands: a finger may also scroll the panel. */
  const type = () => {
    if (holding.current) onKey(holding.current.key)
    drop()
  }
  const keyUnder = ({ pageX, pageY }: NativeTouchEvent) =>
    size.current && corner.current
      ? keyAt(
          (pageX - corner.current.x) / size.current.width,
          (pageY - corner.current.y) / size.current.height,
        )
      : null
  const land = ({ nativeEvent: { touches, changedTouches } }: GestureResponderEvent) => {
    for (const touch of changedTouches) {
      type()
      // Android reckons the location of later fingers from where another one is.
      if (touches.length === 1 || !corner.current) {
        corner.current = { x: touch.pageX - touch.locationX, y: touch.pageY - touch.locationY }
      }
      // It also tells of fingers beside the keypad while one is on it.
      hold(keyUnder(touch), touch.identifier)
    }
  }
  const move = ({ nativeEvent }: GestureResponderEvent) => {
    for (const touch of nativeEvent.changedTouches) {
      if (touch.identifier === holding.current?.finger && !keyUnder(touch)) drop()
    }
  }
  const pad: ViewProps = {
    // Digits stand in this order also on phones whose language runs from right to left.
    style: { direction: 'ltr' },
    // Told once; the screen reader may be turned off later.
    onLayout: ({ nativeEvent }) => {
      size.current = nativeEvent.layout
    },
  }
  if (read) return { first, held: null, pad }
  return {
    first,
    held,
    pad: {
      ...pad,
      pointerEvents: 'box-only',
      onTouchStart: land,
      onTouchMove: move,
      onTouchEnd: type,
      // Where the panel scrolls Android cancels the touches, and an iPhone takes them away.
      onTouchCancel: drop,
      onStartShouldSetResponder: () => true,
      onResponderTerminate: drop,
    },
  }
}
