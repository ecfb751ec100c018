import { open } from './moves'

export const openQuickQueries = () => open('/quick')
