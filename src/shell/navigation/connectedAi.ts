import { CONNECTED_AI_ROUTE } from '@/core'
import { backFrom, open, replaceWith } from './moves'

export const openConnectedAi = () => open(CONNECTED_AI_ROUTE)
export const closeConnectedAi = () => backFrom('/connected-ai')

/** Leaves the consent page; what stands behind it is the page that sent the user there. */
export const leaveConsent = () => replaceWith('/')
