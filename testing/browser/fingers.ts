import type { Locator, Page } from 'playwright-core'

/** A point of an element: how far to the right and down it lies, as shares of the size. */
export async function pointOf(element: Locator, right = 0.5, down = 0.5) {
  const box = await element.boundingBox()
  if (!box) throw new Error('there is nothing to press')
  return { x: box.x + box.width * right, y: box.y + box.height * down }
}

type Point = Awaited<ReturnType<typeof pointOf>>

/** Fingers on the screen, of which several may be down at once; Playwright's own only tap. */
export async function openFingers(page: Page) {
  const session = await page.context().newCDPSession(page)
  const down = new Map<number, Point>()
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ids: Iterable<number>) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [...ids].map((id) => ({ id, ...(down.get(id) ?? { x: 0, y: 0 }) })),
    })
  return {
    async land(finger: number, at: Point) {
      down.set(finger, at)
      await touch('touchStart', down.keys())
    },
    /** Moves in steps, as fingers do. */
    async drag(finger: number, to: Point) {
      const from = down.get(finger) ?? to
      for (let step = 1; step <= 10; step++) {
        const way = (axis: 'x' | 'y') => from[axis] + ((to[axis] - from[axis]) * step) / 10
        down.set(finger, { x: way('x'), y: way('y') })
        await touch('touchMove', down.keys())
      }
    },
    async lift(finger: number) {
      await touch('touchEnd', [finger])
      down.delete(finger)
    },
  }
}
