import type { View } from 'react-native'

/** Moves the keyboard's focus into a list of choices: to the chosen one, else to what comes first. */
export function focusChoice(list: View | null): void {
  // In the browser a view is its element.
  if (!(list instanceof HTMLElement)) return
  const choices = [...list.querySelectorAll<HTMLElement>('[role="radio"], button')]
  const chosen = choices.find((choice) => choice.ariaChecked === 'true')
  const target = chosen ?? choices[0]
  target?.focus()
}
