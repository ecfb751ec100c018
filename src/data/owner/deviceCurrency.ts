import { currencyForRegion, regionForTimeZone } from '@/core'
import { type DeviceLocale, deviceTimeZone, preferredLocales } from '@/platform/deviceLocales'

/** The currency that this device's user most likely lives with, if the device gives a hint. */
export function deviceCurrency(
  locale: DeviceLocale | undefined = preferredLocales()[0],
  timeZone: string | null = deviceTimeZone(),
): string | undefined {
  if (locale?.currencyCode) return locale.currencyCode
  const region = locale?.regionCode ?? regionForTimeZone(timeZone)
  return currencyForRegion(region)
}
