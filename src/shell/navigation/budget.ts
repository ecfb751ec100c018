import { open } from './moves'

export const openBudget = () => open('/budget')
