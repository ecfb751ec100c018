import { Keyboard, type ScrollView, type View } from 'react-native'

/** What stays free above the view. */
const GAP = 16

/** Scrolls to a view, unless it is in sight; to the end of a long one, which tells what is wrong. */
export function scrollIntoSight(view: View, scroll: ScrollView | null | undefined): void {
  const frame = scroll?.getNativeScrollRef()
  if (!frame) return
  // On iPhones the keyboard lies over the scroll view, which lets its content scroll clear of it.
  const keyboardTop = Keyboard.metrics()?.screenY || Infinity
  frame.measureInWindow((_left, frameTop, _width, frameHeight) => {
    view.measureInWindow((_x, top, _w, height) => {
      const frameEnd = Math.min(frameTop + frameHeight, keyboardTop)
      if (top >= frameTop && top + height <= frameEnd) return
      scrollTo(view, scroll, Math.max(0, height + GAP - (frameEnd - frameTop)))
    })
  })
}

/** Scrolls until a view stands at the upper edge, or as far as there is content. */
export const scrollToTop = (view: View, scroll: ScrollView | null | undefined): void =>
  scrollTo(view, scroll, 0)

/** The same, with a part of the view above that edge. */
function scrollTo(view: View, scroll: ScrollView | null | undefined, above: number): void {
  const frame = scroll?.getNativeScrollRef()
  // Its place in the layout, however far that is scrolled.
  if (!frame) return
  view.measureLayout(frame, (_x, y) => scroll?.scrollTo({ y: Math.max(0, y - GAP + above) }))
}
