import type { ElementHandle } from 'playwright-core'

/**
 * Presses something and waits until what it leads to is drawn: an element whose test id begins with
 * this one, with the text in it, that was not to be seen before. All of it runs in the page, so that
 * the way between it and this process is not measured.
 */
export const pressAndWait = (
  button: ElementHandle | null,
  expected: { testId: string; text?: string },
): Promise<void> | undefined =>
  button?.evaluate(
    (element, { testId, text = '' }) =>
      new Promise<void>((resolve) => {
        const visible = () =>
          [...document.querySelectorAll(`[data-testid^="${testId}"]`)].filter((found) =>
            found.checkVisibility(),
          )
        const before = new Set(visible())
        const look = () => {
          const shown = visible().filter((found) => !before.has(found))
          if (!shown.some(({ textContent }) => textContent?.includes(text))) return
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
