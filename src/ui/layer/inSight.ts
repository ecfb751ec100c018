import { createContext, type RefObject, useContext, useEffect, useRef } from 'react'
import type { ScrollView, View } from 'react-native'
import { scrollIntoSight } from './scrollIntoSight'

/** The scroll view around a place. */
export const ScrollAround = createContext<RefObject<ScrollView | null> | null>(null)

/**
 * For a part of a screen that may tell something far from where the user is, as a form does that
 * refuses to be saved: whenever there is news, the view that takes the ref comes into sight.
 */
export function useInSight(news: string | null | undefined): RefObject<View | null> {
  const view = useRef<View>(null)
  const scroll = useContext(ScrollAround)
  useEffect(() => {
    if (news && view.current) scrollIntoSight(view.current, scroll?.current)
  }, [news, scroll])
  return view
}
