import type {
  AccessibilityRole,
  GestureResponderEvent,
  Insets,
  Role,
  ViewStyle,
} from 'react-native'

// Where browsers need more than React Native's own press handling, and phones need nothing or little.

/** Whether the focus came by keyboard and so wants a ring. On the phone touches never focus. */
export function isKeyboardFocus(_event: { target: unknown }): boolean {
  return true
}

/** Handlers that let the keyboard press an element of this role. */
export function keyPress(
  _role: Role | AccessibilityRole | undefined,
  _onPress: () => void,
): object {
  return {}
}

/** Where and when a finger or the mouse has pressed; null for the keyboard and for screen readers. */
export function pointerOf({
  nativeEvent,
}: GestureResponderEvent): { x: number; y: number; at: number } | null {
  const touch = nativeEvent.changedTouches?.[0]
  return touch ? { x: touch.pageX, y: touch.pageY, at: touch.timestamp } : null
}

/** Keeps a finger that stays on an element from selecting its text, which no phone lets it do. */
export const heldStyle = (): ViewStyle | undefined => undefined

/** The part of the touch area outside the element; the phone takes it as `hitSlop`. */
export function TouchArea(_props: { slop: number | Insets }) {
  return null
}
