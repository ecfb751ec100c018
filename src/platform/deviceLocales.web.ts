import type { DeviceLocale } from './deviceLocales.ts'

export type { DeviceLocale } from './deviceLocales.ts'

function regionOf(languageTag: string): string | null {
  try {
    return new Intl.Locale(languageTag).region ?? null
  } catch {
    return null
  }
}

/** Browsers know no currency; whoever needs one derives it from the region. */
export const preferredLocales = (): DeviceLocale[] =>
  (globalThis.navigator?.languages ?? []).map((languageTag) => ({
    languageTag,
    currencyCode: null,
    regionCode: regionOf(languageTag),
  }))

export const deviceTimeZone = (): string | null =>
  Intl.DateTimeFormat().resolvedOptions().timeZone || null
