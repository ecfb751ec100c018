import { type RefObject, useEffect, useRef } from 'react'
import type { Text } from 'react-native'

const SMALLEST = 0.5

/** Shrinks a line with all the texts inside it until it is as wide as its room. */
function fitToWidth(line: HTMLElement): void {
  line.style.zoom = '1'
  // Widths are told in whole pixels: without one to spare, the last letter could be cut.
  let scale = (line.clientWidth - 1) / line.scrollWidth
  // A smaller letter's width is rounded, too, so that the first try may not do.
  while (line.scrollWidth > line.clientWidth) {
    line.style.zoom = String(Math.max(SMALLEST, scale))
    if (scale <= SMALLEST) return
    scale -= 0.01
  }
}

/** Makes a text keep to one line and shrink to the width, down to half its size. */
export function useFitText(fit: boolean): { numberOfLines?: 1; ref?: RefObject<Text | null> } {
  const ref = useRef<Text>(null)

  useEffect(() => {
    const line: unknown = ref.current
    if (!fit || !(line instanceof HTMLElement) || !line.parentElement) return
    const measure = () => fitToWidth(line)
    const resized = new ResizeObserver(measure)
    resized.observe(line.parentElement)
    const changed = new MutationObserver(measure)
    changed.observe(line, { subtree: true, childList: true, characterData: true })
    document.fonts.addEventListener('loadingdone', measure)
    return () => {
      resized.disconnect()
      changed.disconnect()
      document.fonts.removeEventListener('loadingdone', measure)
    }
  }, [fit])

  return fit ? { numberOfLines: 1, ref } : {}
}
