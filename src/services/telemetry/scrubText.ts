import { routeTemplate } from './routes'

/** Stands for a text that may not be sent. */
export const REDACTED = '<redacted>'

/** Stands for the name of a property, which may be the user's own word. */
const PROP_PLACEHOLDER = '<prop>'

/** A longer code location is none. */
const MAX_LOCATION_LENGTH = 2048

const UUID = /[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}/gi

export const holdsUuid = (text: string): boolean => text.search(UUID) >= 0

// Error messages.

const NAME = '[A-Za-z_$][\\w$]*(?:\\.[A-Za-z_$][\\w$]*)*'
const QUOTED = "'[^'\\r\\n]{0,200}'"

const whole = (pattern: string) => new RegExp(`^${pattern}$`)

/**
 * The engines' own error messages, which hold nothing but names from the code. Where one quotes a
 * property, which may be data, the rewrite leaves it out.
 */
const HARMLESS_MESSAGES: { pattern: RegExp; rewrite?: string }[] = [
  { pattern: whole(`undefined is not an object \\(evaluating '${NAME}'\\)`) },
  { pattern: whole(`null is not an object \\(evaluating '${NAME}'\\)`) },
  {
    pattern: whole(`(Cannot read propert(?:y|ies) of (?:undefined|null) \\(reading )${QUOTED}\\)`),
    rewrite: `$1'${PROP_PLACEHOLDER}')`,
  },
  {
    pattern: whole(`Cannot read property ${QUOTED} of (undefined|null)`),
    rewrite: `Cannot read property '${PROP_PLACEHOLDER}' of $1`,
  },
  { pattern: whole(`${NAME} is not a function(?: \\(it is (?:undefined|null)\\))?`) },
  { pattern: whole(`${NAME} is not defined`) },
  {
    pattern: whole(`Property ${QUOTED} doesn't exist`),
    rewrite: `Property '${PROP_PLACEHOLDER}' doesn't exist`,
  },
  { pattern: whole('Maximum call stack size exceeded\\.?') },
  { pattern: whole('Network request failed') },
  { pattern: whole('Failed to fetch') },
  { pattern: whole('Load failed') },
  { pattern: /^(Minified React error #\d{1,4});.*$/s, rewrite: '$1' },
]

/** The text that may be sent in place of an error message. */
export function scrubMessage(message: unknown): string {
  if (typeof message !== 'string') return REDACTED
  const known = HARMLESS_MESSAGES.find(({ pattern }) => pattern.test(message))
  if (!known) return REDACTED
  return known.rewrite ? message.replace(known.pattern, known.rewrite) : message
}

// Files and addresses of code.

const URL_PARTS = /^([a-z][a-z0-9+.-]*:\/\/)([^/]*)(.*)$/is
const IP_HOST = /^(?:\d{1,3}(?:\.\d{1,3}){3}|\[[0-9a-f:.]*\])(?::\d+)?$/i
const CODE_FILE = /\.(?:[cm]?[jt]sx?|hbc|(?:js)?bundle|map|so|dylib|wasm)$/i
const EMAIL_LIKE = /[^\s/@]+@[^\s/@]+\.[^\s/@]+/

const withoutQuery = (location: string) => location.replace(/[?#].*$/s, '')

/** Whether a path or URL leads to code, which has no blanks in its name. */
export const isCodeFile = (location: string): boolean =>
  !/\s/.test(location) && CODE_FILE.test(withoutQuery(location))

/** The text that may be sent in place of a file path or URL. */
export function scrubCodeLocation(location: string): string {
  if (location.length > MAX_LOCATION_LENGTH) return REDACTED
  const text = withoutQuery(location)
  const [, scheme, authority = '', path = ''] = URL_PARTS.exec(text) ?? []
  if (!scheme) {
    if (EMAIL_LIKE.test(text)) return REDACTED
    return withoutUuids(text).replace(/[^/\\]+/g, (piece) => (isTokenLike(piece) ? ':id' : piece))
  }

  const host = authority.slice(authority.lastIndexOf('@') + 1)
  const origin = scheme + (IP_HOST.test(host) ? 'ip' : host)
  if (path !== '' && path !== '/' && !CODE_FILE.test(path)) {
    const route = routeTemplate(path)
    return origin + (route === 'other' ? '/other' : route)
  }
  return EMAIL_LIKE.test(path) ? REDACTED : origin + withoutUuids(path)
}

/** The last piece of a package's path, or nothing when it could name a user or a secret. */
export function scrubPackage(path: string): string | undefined {
  const name = path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1)
  const harmless = /^[\w.+-]{1,100}$/.test(name) && !holdsUuid(name) && !isTokenLike(name)
  return harmless ? name : undefined
}

const withoutUuids = (text: string) => text.replace(UUID, ':id')

/** Long hexadecimal numbers, and long runs that mix letters with digits. */
function isTokenLike(text: string): boolean {
  if (/[0-9a-f]{16,}/i.test(text)) return true
  const runs = text.match(/[A-Za-z0-9_+=-]{21,}/g) ?? []
  return runs.some((run) => /\d/.test(run) && /[A-Za-z]/.test(run))
}
