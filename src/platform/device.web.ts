import type { PlatformName } from './device.ts'

export { APP_VERSION as appVersion } from './buildSettings'
export type { PlatformName } from './device.ts'

export const platformName: PlatformName = 'web'

export const osVersion: string | null = null

export const androidVersionCode: number | null = null
