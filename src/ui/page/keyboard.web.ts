import { useEffect } from 'react'
import { createStore, useStore } from '@/platform/store'

// In a browser the page itself ends above the on-screen keyboard, so nothing has to keep clear of it.

export const useKeyboardInset = (): number => 0
export const useKeyboardMargin = (_height?: number): number => 0

const open = createStore(false)
export const useKeyboardOpen = (): boolean => useStore(open)
export const useBarsAway = useKeyboardOpen

/** What a window loses to a keyboard, at least; a browser's own bars are lower. */
const LOWEST_KEYBOARD = 120

/** From this scale on, the user has enlarged a part of the page and moves it about. */
const ZOOMED = 1.01

const isTouchScreen = () => matchMedia('(pointer: coarse)').matches

function fieldInUse(): Element | null {
  const element = document.activeElement
  return element?.matches('input, textarea') ? element : null
}

/**
 * Most browsers make the window lower for the keyboard, as the page asks them to. Safari leaves it as
 * high as it was, covers its lower part, and moves the page up until the field shows.
 */
export function usePageAboveKeyboard(): void {
  useEffect(() => {
    const { visualViewport: visible, document: page } = window
    if (!visible) return
    /** The height without a keyboard, as far as the window has had this width. */
    const full = { width: 0, height: 0 }
    let lastRoom = 0

    function settle({ height, scale }: VisualViewport) {
      const field = fieldInUse()
      const { clientWidth, clientHeight } = page.documentElement
      // Without a field, it is a bar of the browser's own that has come or gone.
      const room = field ? Math.min(clientHeight, Math.round(height * scale)) : clientHeight
      const covered = room < clientHeight
      page.body.style.height = covered ? `${room}px` : ''
      // Makes sheets end there, too, which are fixed to the window otherwise.
      page.body.style.transform = covered ? 'translate(0)' : ''
      if (scale < ZOOMED) window.scrollTo(0, 0)

      if (clientWidth !== full.width) full.height = 0
      full.width = clientWidth
      full.height = Math.max(full.height, clientHeight)
      open.set(field !== null && isTouchScreen() && full.height - room >= LOWEST_KEYBOARD)
      // Once the components have taken their new places.
      if (room < lastRoom) queueMicrotask(() => field?.scrollIntoView({ block: 'nearest' }))
      lastRoom = room
    }

    // Safari may tell of a change before it has the new height.
    let frame = 0
    const follow = () => {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => settle(visible))
    }
    follow()
    const stop = new AbortController()
    const { signal } = stop
    for (const type of ['resize', 'scroll']) visible.addEventListener(type, follow, { signal })
    for (const type of ['focusin', 'focusout']) page.addEventListener(type, follow, { signal })
    return () => {
      cancelAnimationFrame(frame)
      stop.abort()
    }
  }, [])
}
