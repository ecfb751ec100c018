import { useEffect, useState } from 'react'
import { appNow } from './clock'
import { subscribeDayChange } from './dayChange'
import { dayBeginMs } from './localDays'

/** In another time zone the moment may lie on another day than the one it was taken for. */
const taken = (now: Date) => ({ now, day: dayBeginMs(now) })

/** A moment of today, for its calendar day; the component redraws once when the day changes. */
export function useToday(): Date {
  const [today, setToday] = useState(() => taken(appNow()))
  useEffect(() => {
    const follow = (now: Date) =>
      setToday((held) => (held.day === dayBeginMs(now) ? held : taken(now)))
    const unsubscribe = subscribeDayChange(follow)
    // The day may have changed between the first drawing and this subscription.
    follow(appNow())
    return unsubscribe
  }, [])
  return today.now
}
