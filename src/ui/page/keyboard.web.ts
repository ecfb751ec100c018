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

/** The field that an on-screen keyboard may be there for: the browser's own bars bring one, too. */
function fieldInUse(): Element | null {
  const element = isTouchScreen() && document.hasFocus() ? document.activeElement : null
  return element?.matches('input, textarea') ? element : null
}

/** The window's height without a keyboard, as far as it has been seen at this width. */
const full = { width: 0, height: 0 }

function fullHeight({ clientWidth: width, clientHeight: height }: Element): number {
  if (width !== full.width) {
    // A phone that is turned while somebody types keeps the sum of both.
    const turned = open.get() ? full.width + full.height - width : 0
    Object.assign(full, { width, height: turned })
  }
  full.height = Math.max(full.height, height)
  return full.height
}

/** A field, and the height of the page while it is in use. */
type Use = { field: Element | null; room: number }

/**
 * Most browsers make the window lower for the keyboard, as the page asks them to. Safari leaves it as
 * high as it was, covers its lower part, and moves the page up until the field shows.
 */
function makeRoom({ height, scale }: VisualViewport, last: Use): Use {
  const { documentElement: page, body } = document
  const field = fieldInUse()
  // Without a field, it is a bar of the browser's own that has come or gone.
  const room = field ? Math.min(page.clientHeight, Math.ceil(height * scale)) : page.clientHeight
  const covered = room < page.clientHeight
  body.style.height = covered ? `${room}px` : ''
  // Makes sheets end there, too, which are fixed to the window otherwise.
  body.style.transform = covered ? 'translate(0)' : ''
  if (scale < ZOOMED) window.scrollTo(0, 0)

  const lost = fullHeight(page) - room
  open.set(field !== null && lost >= LOWEST_KEYBOARD)
  // What is enlarged may measure a pixel less.
  const isLower = room < last.room - 1
  // Also without a keyboard, the window gets lower: for a bar to search the page, or a larger scale.
  if (covered ? isLower || field !== last.field : isLower && open.get()) {
    // Once the components have taken their new places.
    queueMicrotask(() => field?.scrollIntoView({ block: 'nearest' }))
  }
  return { field, room }
}

export function usePageAboveKeyboard(): void {
  useEffect(() => {
    const { visualViewport: visible } = window
    if (!visible) return
    let last: Use = { field: null, room: 0 }
    let frame = 0
    const follow = () => {
      cancelAnimationFrame(frame)
      // Safari may tell of a change before it has the new height.
      frame = requestAnimationFrame(() => {
        last = makeRoom(visible, last)
      })
    }
    follow()
    const stop = new AbortController()
    const { signal } = stop
    for (const type of ['resize', 'scroll']) visible.addEventListener(type, follow, { signal })
    for (const type of ['focusin', 'focusout']) document.addEventListener(type, follow, { signal })
    return () => {
      cancelAnimationFrame(frame)
      stop.abort()
    }
  }, [])
}
