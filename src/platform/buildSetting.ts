/*
 * Settings of the build come from the environment of the bundler, which replaces only literal
 * member accesses such as `process.env.EXPO_PUBLIC_KAVRO_API_URL`. So every setting spells its
 * access out and hands the value to one of these readers.
 */

/** A text setting without white space at its ends; `fallback` when it is missing or blank. */
export function textSetting(value: string | undefined, fallback = ''): string {
  return value?.trim() || fallback
}

/** An address without a slash at its end, so that paths can be appended as they stand. */
export function addressSetting(value: string | undefined, fallback = ''): string {
  return textSetting(value, fallback).replace(/\/+$/, '')
}

/** A switch: "1" or "true" is on, "0" or "false" is off, anything else is `fallback`. */
export function flagSetting(value: string | undefined, fallback: boolean): boolean {
  const text = textSetting(value).toLowerCase()
  if (text === '1' || text === 'true') return true
  if (text === '0' || text === 'false') return false
  return fallback
}
