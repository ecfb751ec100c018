import { backFrom, open } from './moves'

export const openEraseAccount = () => open('/erase-account')
export const openErasePersonalData = () => open('/erase-personal-data')
export const closeDeletion = () => backFrom('/erase-account')
