import type { ElementHandle } from 'playwright-core'

/**
 * Presses something and waits until what it leads to is drawn: the element with this test id, or
 * the first whose id begins with it, showing the text. All of it runs in the page, so that the way
 * between it and this process is not measured.
 */
export const pressAndWait = (
  button: ElementHandle | null,
  expected: { testId: string; text?: string },
): Promise<void> | undefined =>
  button?.evaluate(
    (element, { testId, text = '' }) =>
      new Promise<void>((resolve) => {
        const look = () => {
          const shown = document.querySelector(`[data-testid^="${testId}"]`)
          if (!shown?.checkVisibility() || !shown.textContent?.includes(text)) return
          watch.disconnect()
          // The timer that a frame sets runs once that frame is drawn.
          requestAnimationFrame(() => setTimeout(resolve))
        }
        const watch = new MutationObserver(look)
        watch.observe(document.body, { attributes: true, childList: true, subtree: true })
        element.dispatchEvent(new MouseEvent('click', { bubbles: true }))
      }),
    expected,
  )
