import { backOr, open } from './moves'

export const openRejections = () => open('/rejections')
export const closeRejections = () => backOr('/')
