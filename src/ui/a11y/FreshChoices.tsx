import { type ReactNode, useEffect, useRef } from 'react'
import { Platform, type View } from 'react-native'
import { Box } from '../layer'
import { focusForReader } from './focusForReader'

/**
 * Choices that the user has just asked for; leads the screen reader to them. VoiceOver goes on to the
 * first of them. TalkBack stops only at what has a name of its own.
 */
export function FreshChoices({ title, children }: { title: string; children: ReactNode }) {
  const list = useRef<View>(null)
  useEffect(() => focusForReader(list), [])
  const name = Platform.OS === 'android' && {
    accessible: true,
    'aria-label': title,
    // Where a double tap finds nothing to press, Android touches the middle: one of the choices.
    focusable: true,
  }
  return (
    // Phones would else leave out a view that only groups others.
    <Box ref={list} collapsable={false} {...name}>
      {children}
    </Box>
  )
}
