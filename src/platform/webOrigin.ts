import { addressSetting } from './buildSetting'

/** Where the web app of this deployment lives; join links and e-mail links point there. */
export const WEB_APP_ORIGIN = addressSetting(
  process.env.EXPO_PUBLIC_KAVRO_WEB_ORIGIN,
  'https://kavro.example',
)

/** The host of the web app as a person reads it. */
export const WEB_APP_HOST = WEB_APP_ORIGIN.replace(/^[a-z]+:\/\//i, '')
