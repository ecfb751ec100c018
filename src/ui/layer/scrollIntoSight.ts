import type { ScrollView, View } from 'react-native'

/** What stays free above the view. */
const GAP = 16

/** Scrolls to a view, unless it is in sight. */
export function scrollIntoSight(view: View, scroll: ScrollView | null | undefined): void {
  const frame = scroll?.getNativeScrollRef()
  if (!frame) return
  frame.measureInWindow((_left, frameTop, _width, frameHeight) => {
    view.measureInWindow((_x, top, _w, height) => {
      if (top >= frameTop && top + height <= frameTop + frameHeight) return
      // Its place in the layout, however far that is scrolled.
      view.measureLayout(frame, (_dx, y) => scroll?.scrollTo({ y: Math.max(0, y - GAP) }))
    })
  })
}
