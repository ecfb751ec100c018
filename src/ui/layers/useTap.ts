import { useRef } from 'react'
import type { GestureResponderEvent, ViewProps } from 'react-native'

/** How far a finger may stray that means to tap. */
const TAP_REACH = 16

/** Handlers that hear a tap on what is no button, and not a finger that only drags over it. */
export function useTap(onTap: ((event: GestureResponderEvent) => unknown) | undefined): ViewProps {
  const start = useRef({ pageX: 0, pageY: 0 })
  return {
    onStartShouldSetResponder: () => true,
    onResponderGrant({ nativeEvent: { pageX, pageY } }) {
      start.current = { pageX, pageY }
    },
    onResponderRelease(event) {
      const { pageX, pageY } = event.nativeEvent
      const strayed = Math.hypot(pageX - start.current.pageX, pageY - start.current.pageY)
      if (strayed <= TAP_REACH) onTap?.(event)
    },
  }
}
