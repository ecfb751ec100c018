import { requestLeave } from '../leaving/leaveGuard'
import { backFrom } from './moves'

/**
 * Closes a form or an overlay screen; a form with unsaved input asks first. False when the user
 * has to answer.
 */
export const closeScreen = (path: string): boolean => requestLeave(() => backFrom(path))
