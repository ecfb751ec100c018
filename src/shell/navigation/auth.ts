import { backFrom, open, replaceWith } from './moves'

// The sign-in screens take one another's place, so that one step back leaves them all.

export const openLogin = () => open('/login')
export const openRegister = () => open('/register')
export const switchToRegister = () => replaceWith('/register')
export const backToLogin = () => replaceWith('/login')
export const openForgot = () => replaceWith('/forgot-password')
export const closeAuth = () => backFrom('/login')
