import { CONNECTED_AI_ROUTE } from '@/core'
import { openHome } from './home'
import { backFrom, open } from './moves'

export const openConnectedAi = () => open(CONNECTED_AI_ROUTE)
export const closeConnectedAi = () => backFrom('/connected-ai')

/** Leaves the consent page; what stands behind it is the page that sent the user there. */
export const leaveConsent = openHome
