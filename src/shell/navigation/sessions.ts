import { backFrom, open } from './moves'

export const openSessions = () => open('/sessions')
export const closeSessions = () => backFrom('/sessions')
