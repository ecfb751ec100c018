import { CONNECTED_AI_ROUTE } from '@/core'
import { backOr, open, replaceWith } from './moves'

export const openConnectedAi = () => open(CONNECTED_AI_ROUTE)
export const closeConnectedAi = () => backOr('/')

/** Leaves the consent page; what stands behind it is the page that sent the user there. */
export const leaveConsent = () => replaceWith('/')
