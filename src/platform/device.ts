import Constants from 'expo-constants'
import { Platform } from 'react-native'

export { APP_VERSION as appVersion } from './buildSettings'

export type PlatformName = 'android' | 'ios' | 'web'

export const platformName: PlatformName = Platform.OS === 'ios' ? 'ios' : 'android'

/** The system's release as its users know it ("14"), not Android's API level. */
export const osVersion: string | null =
  (Platform.OS === 'android' && Platform.constants.Release) || String(Platform.Version) || null

/** The number that tells two Android builds of one version apart. */
export const androidVersionCode: number | null = Constants.expoConfig?.android?.versionCode ?? null

/** Whether this is a web page that its user has installed as an app. */
export const isInstalledPage = (): boolean => false
