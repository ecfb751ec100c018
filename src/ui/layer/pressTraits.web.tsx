import {
  type AccessibilityRole,
  type GestureResponderEvent,
  type Insets,
  type Role,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'

/** Whether the focus came by keyboard and so wants a ring. */
export function isKeyboardFocus({ target }: { target: unknown }): boolean {
  return target instanceof Element && target.matches(':focus-visible')
}

// React Native Web presses buttons by Enter and Space, other roles by Enter alone and links not
// at all, unless they have an address.
const KEYS: Readonly<Record<string, string>> = {
  link: 'Enter',
  radio: ' ',
  switch: ' ',
  tab: ' ',
  checkbox: ' ',
  option: ' ',
}

/** Handlers that let the keyboard press an element of this role. */
export function keyPress(role: Role | AccessibilityRole | undefined, onPress: () => void): object {
  const key = role && KEYS[role]
  if (!key) return {}
  return {
    onKeyDown(event: KeyboardEvent) {
      if (event.key !== key || event.target !== event.currentTarget) return
      event.preventDefault()
      if (!event.repeat) onPress()
    },
  }
}

/** Where and when a finger or the mouse has pressed; null for the keyboard and for screen readers. */
export function pointerOf({
  nativeEvent,
  timeStamp: at,
}: GestureResponderEvent): { x: number; y: number; at: number } | null {
  if (nativeEvent instanceof MouseEvent) {
    const { detail, clientX, clientY } = nativeEvent
    return detail > 0 ? { x: clientX, y: clientY, at } : null
  }
  // What isn't a click yet has been made into a touch, and a key's event has none of its own.
  const touch = nativeEvent?.changedTouches?.[0]
  return touch ? { x: touch.pageX, y: touch.pageY, at } : null
}

const touchScreen = globalThis.window?.matchMedia('(pointer: coarse)')

/** Whether people press with a finger here. */
export const onTouchScreen = (): boolean => touchScreen?.matches === true

const held: ViewStyle & { userSelect: 'none'; WebkitTouchCallout: 'none' } = {
  userSelect: 'none',
  WebkitTouchCallout: 'none',
}
const { HELD } = StyleSheet.create({ HELD: held })

/** Keeps a finger that stays on an element from selecting its text. */
export const heldStyle = (): ViewStyle | undefined => (onTouchScreen() ? HELD : undefined)

/** The part of the touch area outside the element: a clear layer that passes its clicks on. */
export function TouchArea({ slop }: { slop: number | Insets }) {
  const edges =
    typeof slop === 'number' ? { top: slop, bottom: slop, left: slop, right: slop } : slop
  return (
    <View
      aria-hidden
      style={{
        position: 'absolute',
        top: -(edges.top ?? 0),
        bottom: -(edges.bottom ?? 0),
        left: -(edges.left ?? 0),
        right: -(edges.right ?? 0),
      }}
    />
  )
}
