import { type RefObject, useEffect, useRef } from 'react'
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
import { isWithin } from '../layer'
import { keyAt, type NumpadKey } from './numpadKeys'
import { useHeldKey } from './useHeldKey'

/** Whether VoiceOver or TalkBack is on. */
const screenReader = createStore(false)
AccessibilityInfo.isScreenReaderEnabled().then(screenReader.set)
AccessibilityInfo.addEventListener('screenReaderChanged', screenReader.set)

/**
 * Takes the touches of a keypad for all its keys. A finger often lands before the last one has
 * lifted, and React Native gives such a touch to the key under the first: as long as the touches
 * are the keypad's own, their places tell what each of them means. A screen reader gets the keys
 * themselves: TalkBack finds nothing under a finger where a view keeps touches from what it holds.
 * So it is with `done`: the keypad hears a finger there while another is on its keys.
 */
export function useFingers(
  onKey: (key: NumpadKey) => void,
  done: RefObject<View | null>,
  onDone: () => void,
): {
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
  const { held, drop, type, land, move } = useHeldKey(onKey, ({ pageX, pageY }) =>
    size.current && corner.current
      ? keyAt(
          (pageX - corner.current.x) / size.current.width,
          (pageY - corner.current.y) / size.current.height,
        )
      : null,
  )
  /** The finger that has landed on "Done" meanwhile. */
  const doneFinger = useRef<string>(null)
  const isOnDone = ({ pageX, pageY }: NativeTouchEvent) => {
    const place = done.current?.getBoundingClientRect()
    return place !== undefined && isWithin(place, pageX, pageY)
  }
  const findCorner = ({ nativeEvent: { touches, changedTouches } }: GestureResponderEvent) => {
    const [touch] = changedTouches
    // Android reckons the location of later fingers from where another one is.
    if (touch && (touches.length === 1 || !corner.current)) {
      corner.current = { x: touch.pageX - touch.locationX, y: touch.pageY - touch.locationY }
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
      onTouchStart: (event) => {
        findCorner(event)
        // Android also tells of fingers beside the keypad while one is on it.
        land(event)
      },
      onTouchMove: move,
      onTouchEnd: type,
      // Where the panel scrolls Android cancels the touches, and an iPhone takes them away.
      onTouchCancel: drop,
      onStartShouldSetResponder: () => true,
      // These two also tell of fingers beside the keypad, on an iPhone as well.
      onResponderStart({ nativeEvent: { touches, changedTouches } }) {
        const touch = touches.length > 1 && changedTouches.find(isOnDone)
        if (!touch) return
        type()
        doneFinger.current = touch.identifier
      },
      // An iPhone tells no more once the keypad's own finger has lifted, so that counts, too.
      onResponderEnd({ nativeEvent: { touches, changedTouches } }) {
        const finger = doneFinger.current
        doneFinger.current = null
        const touch = [...changedTouches, ...touches].find(
          ({ identifier }) => identifier === finger,
        )
        if (touch && isOnDone(touch)) onDone()
      },
      onResponderTerminate() {
        doneFinger.current = null
        drop()
      },
    },
  }
}
