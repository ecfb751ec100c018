import { useEffect } from 'react'
import type { View } from 'react-native'

const CHOICES = '[role=radio], [role=tab]'

const choicesIn = (group: unknown): HTMLElement[] =>
  group instanceof Element ? [...group.querySelectorAll<HTMLElement>(CHOICES)] : []

/** Leaves one choice for the Tab key: the one with the focus, else the chosen one, else the first. */
function settleStops(group: unknown): void {
  const choices = choicesIn(group)
  const stop =
    choices.find((choice) => choice === document.activeElement) ??
    choices.find((choice) => choice.matches('[aria-checked=true], [aria-selected=true]')) ??
    choices[0]
  for (const choice of choices) choice.tabIndex = choice === stop ? 0 : -1
}

const STEPS: Readonly<Record<string, number>> = {
  ArrowRight: 1,
  ArrowDown: 1,
  ArrowLeft: -1,
  ArrowUp: -1,
}

/**
 * Makes the choices in a view one stop for the Tab key, between which the arrow keys move; Space
 * chooses. The stops are set on the elements themselves, as they depend on where the focus is.
 */
export function useChoiceStops(group: { readonly current: View | null }) {
  // After every drawing, which may have changed the choices or the chosen one.
  useEffect(() => settleStops(group.current))
  return {
    onFocus: () => settleStops(group.current),
    onKeyDown(event: KeyboardEvent) {
      const step = STEPS[event.key]
      const choices = choicesIn(group.current)
      const place = choices.findIndex((choice) => choice.matches(':focus'))
      if (step === undefined || place < 0) return
      event.preventDefault()
      choices.at((place + step) % choices.length)?.focus()
    },
  }
}
