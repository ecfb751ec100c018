import { backOr, open } from './moves'

export const openSessions = () => open('/sessions')
export const closeSessions = () => backOr('/')
