import { isWebTransport } from '@/services'
import { codeInAddress } from '../joinLink/codeInAddress'
import { backFrom, open, replaceWith } from './moves'

// The sign-in screens take one another's place, so that one step back leaves them all. In a browser
// the code of an invitation goes along in their address.

export const openLogin = () => open('/login')
export const openRegister = () => open('/register')
export const switchToRegister = () => replaceWith(`/register${codeInAddress()}`)
export const backToLogin = () => replaceWith(`/login${codeInAddress()}`)
export const openForgot = () => replaceWith(`/forgot-password${codeInAddress()}`)
export const closeAuth = () => backFrom('/login')

// Where a cookie keeps the session, they take the place of an invitation as well: its code then
// stands in one entry of the history, out of which the form can take it.

export const logInToJoin = () => (isWebTransport() ? backToLogin() : openLogin())
export const registerToJoin = () => (isWebTransport() ? switchToRegister() : openRegister())
