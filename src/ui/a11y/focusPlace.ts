/** What had the keyboard's focus in a browser; drawn anew, it is known by its test id alone. */
export type FocusPlace = { element: WeakRef<HTMLElement>; testId: string | undefined }

export const focusPlaceOf = (element: unknown): FocusPlace | null =>
  element instanceof HTMLElement
    ? { element: new WeakRef(element), testId: element.dataset.testid }
    : null

export function elementAt({ element, testId }: FocusPlace): HTMLElement | null | undefined {
  const former = element.deref()
  if (former?.isConnected || testId === undefined) return former
  return document.querySelector<HTMLElement>(`[data-testid="${CSS.escape(testId)}"]`)
}
