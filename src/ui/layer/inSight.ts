import { createContext, type RefObject, useContext, useEffect, useRef } from 'react'
import type { ScrollView, View } from 'react-native'
import { scrollIntoSight, scrollToTop } from './scrollIntoSight'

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

/** For a field with results below it: while it is in `use`, the view that takes the ref is on top. */
export function useOnTop(use: boolean): RefObject<View | null> {
  const view = useRef<View>(null)
  const scroll = useContext(ScrollAround)
  useEffect(() => {
    if (use && view.current) scrollToTop(view.current, scroll?.current)
  }, [use, scroll])
  return view
}
