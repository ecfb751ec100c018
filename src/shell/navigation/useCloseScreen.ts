import { usePathname } from 'expo-router'
import { requestLeave } from '../leaving/leaveGuard'
import { backFrom } from './moves'

/** Closes the form or the overlay screen that calls it; a form with unsaved input asks first. */
export function useCloseScreen(): () => void {
  const path = usePathname()
  return () => void requestLeave(() => backFrom(path))
}
