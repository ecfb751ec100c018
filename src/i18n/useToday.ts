import { useEffect, useState } from 'react'
import { appNow } from './clock'
import { subscribeDayChange } from './dayChange'
import { localDayOf } from './localDays'

/** A moment of today, for its calendar day; the component redraws once when the day changes. */
export function useToday(): Date {
  const [today, setToday] = useState(appNow)
  useEffect(() => {
    const follow = (now: Date) =>
      setToday((held) => (localDayOf(held) === localDayOf(now) ? held : now))
    const unsubscribe = subscribeDayChange(follow)
    // The day may have changed between the first drawing and this subscription.
    follow(appNow())
    return unsubscribe
  }, [])
  return today
}
