import { DOUBLE_TAP_MS } from '@/platform/deadlines'

/**
 * What had the keyboard's focus in a browser; drawn anew, it is known by its test id alone. `way`
 * leads to where it stood, from its parent up to what scrolls them.
 */
export type FocusPlace = {
  element: WeakRef<HTMLElement>
  testId: string | undefined
  way: readonly { parent: WeakRef<Element>; index: number }[]
}

export const focusPlaceOf = (element: unknown): FocusPlace | null =>
  element instanceof HTMLElement
    ? { element: new WeakRef(element), testId: element.dataset.testid, way: wayTo(element) }
    : null

/** Empty for what doesn't scroll: bars and headers lose no rows. */
function wayTo(element: Element): FocusPlace['way'] {
  const way: { parent: WeakRef<Element>; index: number }[] = []
  for (let child = element; child.parentElement; child = child.parentElement) {
    const parent = child.parentElement
    way.push({ parent: new WeakRef(parent), index: [...parent.children].indexOf(child) })
    if (/auto|scroll/.test(getComputedStyle(parent).overflowY)) return way
  }
  return []
}

/** Brings the focus back to a place, unless something else has taken it. */
export function returnFocus(place: FocusPlace, options?: FocusOptions): void {
  if (!isFocusFree()) return
  const element = elementAt(place)
  if (element?.isConnected) element.focus(options)
  // A row that has gone leaves it to its neighbour, which a second press isn't meant for.
  else setTimeout(() => isFocusFree() && neighbourOf(place)?.focus(options), DOUBLE_TAP_MS)
}

const isFocusFree = () =>
  document.activeElement === null || document.activeElement === document.body

function elementAt({ element, testId }: FocusPlace): HTMLElement | null | undefined {
  const former = element.deref()
  if (former?.isConnected || testId === undefined) return former
  return document.querySelector<HTMLElement>(`[data-testid="${CSS.escape(testId)}"]`)
}

/** Fields are left out: a phone would bring up its keyboard. */
const STOPS = 'button, a[href], [tabindex="0"]:not(input, textarea)'

/** What the Tab key would have reached next from a place, else what came before it. */
function neighbourOf({ way }: FocusPlace): HTMLElement | undefined {
  for (const { parent, index } of way) {
    const around = parent.deref()
    if (!around?.isConnected) continue
    const stops = [...around.querySelectorAll<HTMLElement>(STOPS)].filter(
      (stop) => stop.getClientRects().length > 0,
    )
    const rest = [...around.children].slice(index)
    const next = stops.find((stop) => rest.some((child) => child.contains(stop))) ?? stops.at(-1)
    if (next) return next
  }
  return undefined
}
