import type { RefObject } from 'react'
import type { View, ViewProps, ViewStyle } from 'react-native'
import { unlessStray } from '../layer'
import { keyAt, type NumpadKey } from './numpadKeys'
import { useHeldKey } from './useHeldKey'

/** Two thumbs would zoom the page, and their touches end with that. One still scrolls the panel. */
const NO_ZOOM: ViewStyle & { touchAction: 'pan-y' } = { touchAction: 'pan-y' }

/**
 * Takes the touches of a keypad for all its keys: a finger often lands before the last one has
 * lifted, and browsers make no click of either. A mouse, the keyboard and screen readers click keys.
 */
export function useFingers(onKey: (key: NumpadKey) => void): {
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
