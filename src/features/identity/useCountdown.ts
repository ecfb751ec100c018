import { useEffect, useState } from 'react'
import { appNow } from '@/i18n'

const now = () => appNow().getTime()

/** Seconds that run down to zero by the clock, since timers stand still while the app is away. */
export function useCountdown(from = 0): [secondsLeft: number, start: (seconds: number) => void] {
  const [left, setLeft] = useState(from)
  const [end, setEnd] = useState(() => now() + from * 1000)
  const runs = left > 0

  useEffect(() => {
    if (!runs) return
    const timer = setInterval(() => {
      // A clock that is set back must not make the wait longer.
      setLeft((before) => Math.min(before, Math.max(0, Math.ceil((end - now()) / 1000))))
    }, 250)
    return () => clearInterval(timer)
  }, [runs, end])

  const start = (seconds: number) => {
    setEnd(now() + seconds * 1000)
    setLeft(seconds)
  }
  return [left, start]
}
