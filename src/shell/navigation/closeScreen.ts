import { requestLeave } from '../leaving/leaveGuard'
import { backOr } from './moves'

/** Where a closing overlay screen goes when nothing stands behind it. */
export const OVERLAY_FALLBACK = {
  transaction: '/transactions',
  recurringForm: '/recurring',
  categoryForm: '/category',
  spaceChild: '/space',
  more: '/more',
} as const satisfies Record<string, `/${string}`>

/**
 * Closes a form or an overlay screen; a form with unsaved input asks first. False when the user
 * has to answer.
 */
export const closeScreen = (fallback: string): boolean => requestLeave(() => backOr(fallback))
