import { androidVersionCode, appVersion as versionText } from '@/platform/device'

export {
  POSTHOG_HOST,
  POSTHOG_KEY,
  SENTRY_DSN,
  SENTRY_ENVIRONMENT,
  USAGE_ANALYTICS_ENABLED,
} from '@/platform/buildSettings'
export { platformName as appPlatform } from '@/platform/device'

/** The app's version as "N" or "N.M"; any other form tells nothing reliable and is "unknown". */
export const appVersion = (text: string = versionText): string =>
  /^[1-9]\d{0,3}(\.(0|[1-9]\d?))?$/.test(text) ? text : 'unknown'

/** What tells two Android builds of one version apart. */
export const appDist = (code: number | null = androidVersionCode): string | undefined =>
  code !== null && Number.isInteger(code) && code > 0 ? String(code) : undefined
