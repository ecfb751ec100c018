import { useState } from 'react'
import { useToday } from '@/i18n'

/**
 * Has a form that was left open overnight begin anew, as long as nothing is entered: what the user
 * records next is of the new day, whose date they expect to find.
 */
export function useNewDay(untouched: boolean, begin: () => void): void {
  const today = useToday()
  const [day, setDay] = useState(today)
  if (today === day) return
  setDay(today)
  if (untouched) begin()
}
