import { backFrom, open } from './moves'

export const openRejections = () => open('/rejections')
export const closeRejections = () => backFrom('/rejections')
