import { type RefObject, useEffect, useEffectEvent } from 'react'
import type { View, ViewProps, ViewStyle } from 'react-native'
import { unlessStray } from '../layer'
import { keyAt, type NumpadKey } from './numpadKeys'
import { useHeldKey } from './useHeldKey'

/** Two thumbs would zoom the page, and their touches end with that. One still scrolls the panel. */
const NO_ZOOM: ViewStyle & { touchAction: 'pan-y' } = { touchAction: 'pan-y' }

/**
 * Takes the touches of a keypad for all its keys: a finger often lands before the last one has
 * lifted, and browsers make no click of either. A mouse, the keyboard and screen readers click keys.
 * So it is with `done`: the keypad hears a second finger there.
 */
export function useFingers(
  onKey: (key: NumpadKey) => void,
  done: RefObject<View | null>,
  onDone: () => void,
): {
  pad: ViewProps
  first?: RefObject<View | null>
  held: NumpadKey | null
} {
  const { held, drop, type, land, move } = useHeldKey(
    onKey,
    ({ pageX, pageY }, { currentTarget }) => {
      const { left, top, width, height } = currentTarget.getBoundingClientRect()
      return keyAt((pageX - left - window.scrollX) / width, (pageY - top - window.scrollY) / height)
    },
  )
  const typeHeld = useEffectEvent(type)
  useEffect(() => {
    const isOnDone = (element: EventTarget | null) =>
      element instanceof Node && done.current instanceof Node && done.current.contains(element)
    let isSecond = false
    const land = ({ touches, target }: TouchEvent) => {
      isSecond = touches.length > 1 && isOnDone(target)
      if (isSecond) typeHeld()
    }
    const lift = (event: TouchEvent) => {
      if (!isSecond || !isOnDone(event.target)) return
      isSecond = false
      if (event.cancelable) event.preventDefault()
      const [touch] = event.changedTouches
      if (touch && isOnDone(document.elementFromPoint(touch.clientX, touch.clientY))) onDone()
    }
    const stop = new AbortController()
    const { signal } = stop
    document.addEventListener('touchstart', land, { signal, passive: true })
    document.addEventListener('touchend', lift, { signal })
    return () => stop.abort()
  }, [done, onDone])
  return {
    held,
    pad: {
      style: NO_ZOOM,
      onTouchStart: unlessStray(land),
      onTouchMove: move,
      onTouchEnd(event) {
        type()
        // Else the browser may click the key as well; where a finger has scrolled it never does.
        if (event.cancelable) event.preventDefault()
      },
      onTouchCancel: drop,
      // Browsers go on to tell of the touch of a finger that scrolls.
      onPointerCancel: drop,
    },
  }
}
