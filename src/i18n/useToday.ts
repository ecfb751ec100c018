import { useEffect, useState } from 'react'
import { appNow } from './clock'
import { dayKeyOf, subscribeDayChange } from './dayChange'

/** A moment of today, for its calendar day; the component redraws once when the day changes. */
export function useToday(): Date {
  const [today, setToday] = useState(appNow)
  useEffect(() => {
    const follow = (now: Date) =>
      setToday((held) => (dayKeyOf(held) === dayKeyOf(now) ? held : now))
    const unsubscribe = subscribeDayChange(follow)
    // The day may have changed between the first drawing and this subscription.
    follow(appNow())
    return unsubscribe
  }, [])
  return today
}
