import { API_PATHS } from './paths'

/** Id of one token rotation, the same on every retry of it. */
export const ROTATION_ATTEMPT_HEADER = 'x-kavro-rotation-attempt'
/** Names of the features that the client understands, joined by ",". */
export const CLIENT_CAPABILITIES_HEADER = 'x-kavro-capabilities'
/** Description of the client, shown in the list of sessions. */
export const CLIENT_INFO_HEADER = 'x-kavro-client'
/** A header that a foreign web page can't send: proof that our own page made the request. */
export const WEB_CSRF_HEADER = 'x-kavro-csrf'
export const WEB_CSRF_VALUE = '1'
/** Protocol number of the web client. */
export const WEB_PROTOCOL_HEADER = 'x-kavro-web-protocol'
export const WEB_CLIENT_PROTOCOL = 1

/** The web sign-in cookie goes only to the endpoints under this path. */
export const WEB_AUTH_COOKIE_PATH = '/auth/web'

export const SPACES_CAPABILITY = 'spaces'
export const FX_CAPABILITY = 'fx'
export const FX_PUBLISHED_CAPABILITY = 'fx-published'
export const FX_PEG_CAPABILITY = 'fx-peg'
export const RECURRING_CURRENCY_CAPABILITY = 'recurring-currency'
export const REMINDER_CONFIRM_CAPABILITY = 'reminder-confirm'

/** Form of a rotation-attempt id. */
export const ROTATION_ATTEMPT_PATTERN = /^[A-Za-z0-9_-]{22,128}$/

/** Whether a text has the form of a rotation-attempt id. */
export function isRotationAttemptId(text: string): boolean {
  return ROTATION_ATTEMPT_PATTERN.test(text)
}

/** The capability names in a header value; unknown names stay, for newer clients send them. */
export function parseCapabilities(header: string | null | undefined): Set<string> {
  const names = (header ?? '').split(',').map((name) => name.trim().toLowerCase())
  return new Set(names.filter((name) => name !== ''))
}

/** Whether the service checks the web client's protocol number on this request path. */
export function isWebProtocolGatedPath(pathWithQuery: string): boolean {
  const [withoutQuery = ''] = pathWithQuery.split('?', 1)
  const path = trimTrailingSlashes(withoutQuery.toLowerCase())
  if (path === API_PATHS.powerSyncToken) return true
  if (path === API_PATHS.reportUnsubscribe) return false
  if (isAtOrUnder(path, '/auth') || isAtOrUnder(path, '/health')) return false
  return !path.startsWith('/.well-known/')
}

/** The protocol number in a header value, or null when it is none. */
export function parseWebProtocol(header: string): number | null {
  return /^[0-9]{1,9}$/.test(header) ? Number(header) : null
}

function isAtOrUnder(path: string, parent: string): boolean {
  return path === parent || path.startsWith(`${parent}/`)
}

/** A loop, since a pattern for a run of slashes at the end takes quadratic time on hostile paths. */
function trimTrailingSlashes(path: string): string {
  let end = path.length
  while (end > 1 && path[end - 1] === '/') end--
  return path.slice(0, end)
}
