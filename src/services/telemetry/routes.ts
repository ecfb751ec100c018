import { isScreenPath, type ScreenPath } from '@/platform/screens'

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i

export type RouteTemplate = ScreenPath | 'other'

/** The screen that a path or URL leads to, without anything that names a record or a user. */
export function routeTemplate(value: unknown): RouteTemplate {
  if (typeof value !== 'string') return 'other'
  const path = value.replace(/[?#].*$/s, '').replace(/^[a-z][a-z0-9+.-]*:\/\/[^/]*/i, '')
  const pieces = path.split('/').filter(Boolean)
  const template = `/${pieces.map((piece) => (UUID.test(piece) ? ':id' : piece)).join('/')}`
  return isScreenPath(template) ? template : 'other'
}
