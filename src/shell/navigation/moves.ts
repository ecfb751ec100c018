import { router } from 'expo-router'
import { Linking } from 'react-native'
import { errorText } from '@/platform/errorText'
import { SCREENS, screenOf } from '@/platform/screens'
import { requestLeave, requestLeaveAll } from '../leaving/leaveGuard'
import { isTabPath } from './tabPaths'

// The moves that every open and close operation is made of. Paths are written without groups.

/** The path of the screen in front, without its query. */
let front = ''

/** How long a new screen may take to cover what led to it, which until then hears a second tap. */
const COVERED_MS = 1000
let opened = { path: '', from: '', at: 0 }

/** The screen that a link has opened alone, once others stand on it; the tabs are not below them. */
let alone: string | null = null

/** Hears of each new path: moves depend on where the user is. */
export function noteFront(path: string): void {
  front = path
  // Whichever way the user has come back, they may open the same screen again.
  if (path === opened.from) opened.path = ''
  if (isTabPath(path)) alone = null
}

/**
 * Puts a screen on top. A tab is gone back to, since pushed it would stack all tabs a second time;
 * forms with unsaved input, which would go on the way, ask first.
 */
export function open(path: string): void {
  if (isTabPath(path)) {
    // The form in front then knows that it is being left, and a second press does nothing.
    requestLeaveAll(() => requestLeave(() => leaveForTab(path)))
    return
  }
  const now = performance.now()
  if (path === opened.path && now - opened.at < COVERED_MS) return
  opened = { path, from: front, at: now }
  if (!isTabPath(front) && !router.canGoBack()) alone = front
  router.push(path)
}

/** Takes away all that covers the tabs. */
function leaveForTab(path: string): void {
  // Between tabs nothing has to go.
  if (isTabPath(front)) router.navigate(path)
  else {
    // Without tabs below, a tab takes the place of one screen: those on top of it go first.
    if (alone !== null) router.dismissTo(alone)
    router.dismissTo(path)
  }
}

/** Puts a screen in place of the current one. */
export const replaceWith = (path: string): void => router.replace(path)

/** Goes back; a screen that was opened by a link has nothing behind it, and leads where it closes to. */
export function backFrom(path: string): void {
  const screen = screenOf(path)
  if (router.canGoBack()) router.back()
  else router.replace((screen && SCREENS[screen].closesTo) ?? '/')
}

/** Opens a page outside the app. */
export function browse(address: string, area: 'legal' | 'fx'): void {
  Linking.openURL(address).catch((error: unknown) =>
    console.warn(`[${area}] страница не открылась: ${errorText(error)}`),
  )
}
