/*
 * What a build can be told. The settings come from the environment of the bundler, which replaces
 * only literal member accesses, so each one spells its access out.
 */

/** The service's API; empty (the default) when Kavro works alone on its device. */
export const API_BASE_URL = addressSetting(process.env.EXPO_PUBLIC_KAVRO_API_URL)

/** The sync service that streams rows to the device. */
export const SYNC_SERVICE_URL = addressSetting(process.env.EXPO_PUBLIC_KAVRO_SYNC_URL)

/** Whether the app connects to the sync service at all; never without both addresses. */
export const SYNC_ENABLED =
  API_BASE_URL !== '' &&
  SYNC_SERVICE_URL !== '' &&
  flagSetting(process.env.EXPO_PUBLIC_KAVRO_SYNC, true)

/** How a browser keeps its session: in a cookie, or (development only) as a phone does. */
export const WEB_TRANSPORT: 'cookie' | 'device' =
  textSetting(process.env.EXPO_PUBLIC_KAVRO_WEB_TRANSPORT) === 'device' ? 'device' : 'cookie'

/** The OAuth web client id of the service; empty turns Google sign-in off. */
export const GOOGLE_WEB_CLIENT_ID = textSetting(process.env.EXPO_PUBLIC_KAVRO_GOOGLE_WEB_CLIENT_ID)

/** Whether the connected-AI screens are offered. */
export const MCP_UI_ENABLED = flagSetting(process.env.EXPO_PUBLIC_KAVRO_MCP_UI, false)

/** The version this build calls itself towards the service: "N" or "N.M". */
export const APP_VERSION = textSetting(process.env.EXPO_PUBLIC_KAVRO_APP_VERSION, '1')

/** Where the web app of this deployment lives; join links and e-mail links point there. */
export const WEB_APP_ORIGIN = addressSetting(
  process.env.EXPO_PUBLIC_KAVRO_WEB_ORIGIN,
  'https://kavro.example',
)

/** The host of the web app as a person reads it. */
export const WEB_APP_HOST = WEB_APP_ORIGIN.replace(/^[a-z]+:\/\//i, '')

/** What the side navigation is headed with: the domain that users know the web app by. */
export const BRAND_HEADING = textSetting(process.env.EXPO_PUBLIC_KAVRO_BRAND, 'Kavro')

/** The privacy page, opened with the reader's language appended as "?lang=". */
export const PRIVACY_PAGE_URL = textSetting(
  process.env.EXPO_PUBLIC_KAVRO_PRIVACY_URL,
  `${WEB_APP_ORIGIN}/privacy`,
)

/** Where Google Play offers the Android app; empty while it doesn't. */
export const PLAY_STORE_URL = textSetting(process.env.EXPO_PUBLIC_KAVRO_PLAY_URL)

/** Where crash reports go; empty turns them off. */
export const SENTRY_DSN = textSetting(process.env.EXPO_PUBLIC_KAVRO_SENTRY_DSN)

/** The environment that crash reports name. */
export const SENTRY_ENVIRONMENT = 'production'

// Without effect so far: the app has no client that would send usage statistics.

/** Whether usage statistics exist in this build; the user's consent is asked for besides. */
export const USAGE_ANALYTICS_ENABLED = flagSetting(
  process.env.EXPO_PUBLIC_KAVRO_USAGE_ANALYTICS,
  false,
)

/** The project key and the host of the usage statistics. */
export const POSTHOG_KEY = textSetting(process.env.EXPO_PUBLIC_KAVRO_POSTHOG_KEY)
export const POSTHOG_HOST = addressSetting(process.env.EXPO_PUBLIC_KAVRO_POSTHOG_HOST)

/** A text setting without white space at its ends; `fallback` when it is missing or blank. */
function textSetting(value: string | undefined, fallback = ''): string {
  return value?.trim() || fallback
}

/** An address without a slash at its end, so that paths can be appended as they stand. */
function addressSetting(value: string | undefined, fallback = ''): string {
  return textSetting(value, fallback).replace(/\/+$/, '')
}

/** A switch: "1" or "true" is on, "0" or "false" is off, anything else is `fallback`. */
function flagSetting(value: string | undefined, fallback: boolean): boolean {
  const text = textSetting(value).toLowerCase()
  if (text === '1' || text === 'true') return true
  if (text === '0' || text === 'false') return false
  return fallback
}
