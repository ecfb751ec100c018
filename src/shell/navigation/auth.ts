import { isWebTransport } from '@/services'
import { codeInAddress } from '../joinLink/codeInAddress'
import { backFrom, open, replaceWith } from './moves'

// The sign-in screens take one another's place, so that one step back leaves them all. In a browser
// the code of an invitation goes along in their address.

export const switchToRegister = () => replaceWith(`/register${codeInAddress()}`)
export const backToLogin = () => replaceWith(`/login${codeInAddress()}`)
export const openForgot = () => replaceWith(`/forgot-password${codeInAddress()}`)
export const closeAuth = () => backFrom('/login')

// Where a cookie keeps the session, an invitation is all that shows without one. They take its place
// as well: its code then stands in one entry of the history, out of which the form can take it.

export const openLogin = () => (isWebTransport() ? backToLogin() : open('/login'))
export const openRegister = () => (isWebTransport() ? switchToRegister() : open('/register'))
