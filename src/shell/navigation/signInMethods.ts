import { SIGN_IN_METHODS_ROUTE } from '@/core'
import { backFrom, open } from './moves'

export const openSignInMethods = () => open(SIGN_IN_METHODS_ROUTE)
export const closeSignInMethods = () => backFrom('/sign-in-methods')
