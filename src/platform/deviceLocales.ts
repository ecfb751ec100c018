import { getCalendars, getLocales } from 'expo-localization'

/** One of the user's preferred locales, as the device reports it. */
export type DeviceLocale = {
  languageTag: string
  currencyCode: string | null
  regionCode: string | null
}

/** The user's locales, the most preferred first. */
export const preferredLocales = (): DeviceLocale[] =>
  getLocales().map(({ languageTag, currencyCode, regionCode }) => ({
    languageTag,
    currencyCode,
    regionCode,
  }))

/** The device's IANA time zone. */
export const deviceTimeZone = (): string | null => getCalendars()[0]?.timeZone ?? null
