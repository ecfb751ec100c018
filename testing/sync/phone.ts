import type { PlatformName } from '@/platform/device.ts'

// What a device process says it is, in place of the browser that Node would count as.

export { APP_VERSION as appVersion } from '@/platform/buildSettings'
export const platformName: PlatformName = 'ios'
export const osVersion = null
export const androidVersionCode = null
