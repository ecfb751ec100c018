import { type ReactNode, useEffect, useRef } from 'react'
import type { View } from 'react-native'
import { Box } from '../layer'

/** Choices that the user has just asked for; leads the keyboard's focus to them. */
export function FreshChoices({ children }: { title: string; children: ReactNode }) {
  const list = useRef<View>(null)
  useEffect(() => focusChoice(list.current), [])
  return <Box ref={list}>{children}</Box>
}

/** Moves the focus to the chosen one, else to what comes first. */
function focusChoice(list: View | null): void {
  // In the browser a view is its element.
  if (!(list instanceof HTMLElement)) return
  const choices = [...list.querySelectorAll<HTMLElement>('[role="radio"], button')]
  const chosen = choices.find((choice) => choice.ariaChecked === 'true')
  const target = chosen ?? choices[0]
  target?.focus()
}
