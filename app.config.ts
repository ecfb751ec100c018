import type { ConfigContext, ExpoConfig } from 'expo/config'

// What each deployment has its own of. All else that phones are told is in app.json.

/** The host of the web app, whose invitations open in the app on phones. */
const [, linkHost] =
  process.env.EXPO_PUBLIC_KAVRO_WEB_ORIGIN?.trim().match(/^https:\/\/([^/:]+)/i) ?? []

/** Firebase's description of the Android app, which can't register for pushes without it. */
const googleServicesFile = process.env.KAVRO_GOOGLE_SERVICES_FILE

export default ({ config }: ConfigContext): Partial<ExpoConfig> => ({
  ...config,
  ios: {
    ...config.ios,
    ...(linkHost && { associatedDomains: [`applinks:${linkHost}`] }),
  },
  android: {
    ...config.android,
    ...(googleServicesFile && { googleServicesFile }),
    ...(linkHost && {
      intentFilters: [
        {
          action: 'VIEW',
          autoVerify: true,
          category: ['BROWSABLE', 'DEFAULT'],
          data: [{ scheme: 'https', host: linkHost, path: '/join' }],
        },
      ],
    }),
  },
})
