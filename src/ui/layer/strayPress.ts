import type { GestureResponderEvent } from 'react-native'
import { DOUBLE_TAP_MS } from '@/platform/deadlines'
import { pointerOf } from './pressTraits'

/** How far apart the two halves of a double press may lie; a finger strays more than a mouse. */
const DOUBLE_TAP_REACH = 16

/** The last press that anything heard, and the place that its element had then. */
let last: { element: unknown; place: DOMRect; x: number; y: number; at: number } | null = null

/**
 * Makes a handler deaf to the second half of a double press that was meant for what stood there
 * before: the first half may have opened a question or closed a panel, and nobody can have read yet
 * what came under the pointer. Neighbours that both stood there, such as keys, hear every press.
 */
export function unlessStray<Event extends GestureResponderEvent | undefined>(
  onPress: (event: Event) => unknown,
): (event: Event) => unknown {
  return (event) => {
    if (!event || !isStray(event)) return onPress(event)
  }
}

function isStray(event: GestureResponderEvent): boolean {
  const pointer = pointerOf(event)
  // The keyboard and screen readers press what they have found.
  if (!pointer) return false
  const { x, y, at } = pointer
  const element = event.currentTarget
  const stray =
    last !== null &&
    last.element !== element &&
    at - last.at <= DOUBLE_TAP_MS &&
    Math.hypot(x - last.x, y - last.y) <= DOUBLE_TAP_REACH &&
    isWithin(last.place, x, y)
  // A third press in a row is as stray as the second.
  last =
    stray && last
      ? { ...last, at }
      : { element, place: element.getBoundingClientRect(), ...pointer }
  return stray
}

/** Whether a point lies in a place. */
export const isWithin = ({ left, right, top, bottom }: DOMRect, x: number, y: number) =>
  x >= left && x <= right && y >= top && y <= bottom
