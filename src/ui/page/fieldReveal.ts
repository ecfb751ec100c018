import { useRef } from 'react'
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollView,
  TextInput,
  type View,
} from 'react-native'
import { config } from '../theme/kitConfig'
import { revealScrollY } from './keyboardFrame'

/**
 * Keeps the field with focus in sight where the keyboard has pushed up the lower end of a scroll
 * view, which takes `scroll`; all that it holds stands in the view that takes `content`.
 */
export function useFieldReveal(keyboardInset: number) {
  const scroll = useRef<ScrollView>(null)
  const content = useRef<View>(null)
  const scrollY = useRef(0)
  return {
    content,
    scroll: {
      ref: scroll,
      scrollEventThrottle: 16,
      onScroll(event: NativeSyntheticEvent<NativeScrollEvent>) {
        scrollY.current = event.nativeEvent.contentOffset.y
      },
      onLayout({ nativeEvent }: LayoutChangeEvent) {
        if (keyboardInset <= 0 || !content.current) return
        const visible = nativeEvent.layout.height
        TextInput.State.currentlyFocusedInput()?.measureLayout(
          content.current,
          (_left, top, _width, height) => {
            const gap = config.tokens.space.lg
            const y = revealScrollY(scrollY.current, visible, top, height, gap)
            if (y !== null) scroll.current?.scrollTo({ y, animated: true })
          },
        )
      },
    },
  }
}
