import { usePathname } from 'expo-router'
import { useWhenInFront } from '@/ui/page/useWhenInFront'
import { requestLeave } from '../leaving/leaveGuard'
import { backFrom } from './moves'

/**
 * Closes the form or the overlay screen that calls it, and no other: one that the user has covered
 * goes when they come back to it. A form with unsaved input asks first.
 */
export function useCloseScreen(): () => void {
  const path = usePathname()
  const whenInFront = useWhenInFront()
  return () => whenInFront(() => void requestLeave(() => backFrom(path)))
}
