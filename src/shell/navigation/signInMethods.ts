import { SIGN_IN_METHODS_ROUTE } from '@/core'
import { backOr, open } from './moves'

export const openSignInMethods = () => open(SIGN_IN_METHODS_ROUTE)
export const closeSignInMethods = () => backOr('/')
