import {
  CLIENT_CAPABILITIES_HEADER,
  CLIENT_INFO_HEADER,
  CLIENT_OUTDATED,
  isWebProtocolGatedPath,
  parseWebProtocol,
  ROTATION_ATTEMPT_HEADER,
  WEB_AUTH_COOKIE_PATH,
  WEB_CLIENT_PROTOCOL,
  WEB_CSRF_HEADER,
  WEB_CSRF_VALUE,
  WEB_PROTOCOL_HEADER,
} from '@/core'
import { type Call, refuse, refuseSaying } from './endpoints'

// What browsers need of a service on another origin, and what it asks of them.

const REQUEST_HEADERS = [
  'authorization',
  'content-type',
  'x-user-agent',
  CLIENT_INFO_HEADER,
  CLIENT_CAPABILITIES_HEADER,
  ROTATION_ATTEMPT_HEADER,
  WEB_CSRF_HEADER,
  WEB_PROTOCOL_HEADER,
]

/** Lets the web app's own origin in, and no other page. */
export function corsHeaders(origin: string | undefined, webOrigin: string): Record<string, string> {
  if (origin !== webOrigin) return {}
  return {
    'Access-Control-Allow-Origin': webOrigin,
    'Access-Control-Allow-Credentials': 'true',
    'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
    'Access-Control-Allow-Headers': REQUEST_HEADERS.join(', '),
    'Access-Control-Expose-Headers': 'Date',
    'Access-Control-Max-Age': '600',
    Vary: 'Origin',
  }
}

/** Refuses browser calls that lack the headers only our own, current page sends. */
export function checkBrowser({ path, headers }: Call): void {
  if (path.startsWith(`${WEB_AUTH_COOKIE_PATH}/`) && headers[WEB_CSRF_HEADER] !== WEB_CSRF_VALUE) {
    refuseSaying(403, `missing ${WEB_CSRF_HEADER}`)
  }
  if (headers.origin === undefined || !isWebProtocolGatedPath(path)) return
  const protocol = parseWebProtocol(String(headers[WEB_PROTOCOL_HEADER] ?? ''))
  if (protocol !== WEB_CLIENT_PROTOCOL) refuse(426, CLIENT_OUTDATED)
}

const COOKIE = 'kavro_session'
const REMEMBERED_SEC = 60 * 86_400

/** The refresh token that the browser holds for us. */
export function readCookie({ headers }: Call): string | null {
  const pairs = (headers.cookie ?? '').split(';').map((pair) => pair.trim())
  return pairs.find((pair) => pair.startsWith(`${COOKIE}=`))?.slice(COOKIE.length + 1) || null
}

/** Without `remember` the cookie ends with the browser. */
export function giveCookie({ replyHeaders }: Call, token: string, remember: boolean): void {
  replyHeaders['Set-Cookie'] = cookie(token, remember ? REMEMBERED_SEC : null)
}

export function takeCookieBack({ replyHeaders }: Call): void {
  replyHeaders['Set-Cookie'] = cookie('', 0)
}

/** Not "Secure", since this service only ever speaks plain http on this machine. */
function cookie(token: string, maxAgeSec: number | null): string {
  const lifetime = maxAgeSec === null ? '' : `; Max-Age=${maxAgeSec}`
  return `${COOKIE}=${token}; Path=${WEB_AUTH_COOKIE_PATH}; HttpOnly; SameSite=Strict${lifetime}`
}
