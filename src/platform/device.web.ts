import type { PlatformName } from './device.ts'

export { APP_VERSION as appVersion } from './buildSettings'
export type { PlatformName } from './device.ts'

export const platformName: PlatformName = 'web'

export const osVersion: string | null = null

export const androidVersionCode: number | null = null

const page = globalThis.window

/**
 * Whether this is a browser on an iPhone or iPad. Those on Macs tell of installed pages as well, but
 * know no touches.
 */
export const onIPhone = (): boolean =>
  page !== undefined && 'standalone' in page.navigator && 'ontouchstart' in page

export const isInstalledPage = (): boolean =>
  page !== undefined &&
  (page.matchMedia('(display-mode: standalone)').matches ||
    ('standalone' in page.navigator && page.navigator.standalone === true))

/** An iPhone's Home Screen app can't open a window that comes back to it. */
export const onHomeScreen = (): boolean => onIPhone() && isInstalledPage()
