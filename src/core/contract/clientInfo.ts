/** Platforms that a session can run on. */
export const SESSION_PLATFORMS = ['ios', 'android', 'web'] as const
export type SessionPlatform = (typeof SESSION_PLATFORMS)[number]

/** What a client tells about itself; null where it says nothing usable. */
export type ClientInfo = {
  platform: SessionPlatform | null
  osVersion: string | null
  appVersion: string | null
  deviceModel: string | null
}

/** A longer description is ignored whole. */
export const CLIENT_INFO_MAX_LENGTH = 256

/** Form of an operating-system or app version. */
export const CLIENT_VERSION_PATTERN = /^[0-9.]{1,16}$/
const DEVICE_MODEL_PATTERN = /^[\x20-\x3a\x3c-\x7e]{1,40}$/

/** The header value that describes a client. */
export function formatClientInfo(info: ClientInfo): string {
  const parts = [
    ['kind', info.platform],
    ['os', info.osVersion],
    ['app', info.appVersion],
    ['model', info.deviceModel],
  ] as const
  return parts
    .filter(([, value]) => value)
    .map(([key, value]) => `${key}=${value}`)
    .join(';')
}

/** Reads a client's description; an invalid part is null and spoils no other. */
export function parseClientInfo(header: string | null | undefined): ClientInfo {
  const readable = header && header.length <= CLIENT_INFO_MAX_LENGTH ? header : ''
  const values = keyedValues(readable)
  return {
    platform: SESSION_PLATFORMS.find((platform) => platform === values.get('kind')) ?? null,
    osVersion: matching(CLIENT_VERSION_PATTERN, values.get('os')),
    appVersion: matching(CLIENT_VERSION_PATTERN, values.get('app')),
    deviceModel: matching(DEVICE_MODEL_PATTERN, values.get('model')),
  }
}

function keyedValues(header: string): Map<string, string> {
  const values = new Map<string, string>()
  for (const segment of header.split(';')) {
    const equals = segment.indexOf('=')
    if (equals <= 0) continue
    const key = segment.slice(0, equals).trim().toLowerCase()
    if (!values.has(key)) values.set(key, segment.slice(equals + 1).trim())
  }
  return values
}

function matching(pattern: RegExp, value: string | undefined): string | null {
  return value !== undefined && pattern.test(value) ? value : null
}
