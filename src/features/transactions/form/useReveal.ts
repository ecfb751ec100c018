import { useEffect, useRef, useState } from 'react'
import type { LayoutChangeEvent, ScrollView, View } from 'react-native'
import { config } from '@/ui/theme/kitConfig'
import { webStyle } from '@/ui/theme/webStyle'

const GAP = config.tokens.space.md

/**
 * Scrolls a form so that one of its rows is in sight above the panel that covers the lower part.
 * The row in question takes `row`; `name` tells when it is another one.
 */
export function useReveal(name: string | null) {
  const scroll = useRef<ScrollView>(null)
  const content = useRef<View>(null)
  const row = useRef<View>(null)
  const offset = useRef(0)
  const [height, setHeight] = useState(0)
  const [covered, setCovered] = useState(0)

  useEffect(() => {
    if (name === null || !row.current || !content.current || height === 0) return
    row.current.measureLayout(content.current, (_left, top, _width, rowHeight) => {
      const lowest = top - GAP
      const highest = top + rowHeight + GAP - (height - covered)
      const y = Math.max(0, Math.min(lowest, Math.max(offset.current, highest)))
      if (y !== offset.current) scroll.current?.scrollTo({ y, animated: true })
    })
  }, [name, height, covered])

  return {
    row,
    content,
    /** How much of the form the panel covers: as much room has to follow the last row. */
    covered,
    setCovered,
    scroll: {
      ref: scroll,
      // Browsers scroll to what the Tab key reaches, and would leave it behind the panel.
      style: webStyle({ scrollPaddingBottom: covered + GAP }),
      scrollEventThrottle: 16,
      onScroll: (event: { nativeEvent: { contentOffset: { y: number } } }) => {
        offset.current = event.nativeEvent.contentOffset.y
      },
      onLayout: (event: LayoutChangeEvent) => setHeight(event.nativeEvent.layout.height),
    },
  }
}
