const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i

/** The screens that telemetry may name; ":id" stands for any record. */
export const ROUTE_TEMPLATES = [
  '/',
  '/budget',
  '/more',
  '/quick',
  '/transactions',
  '/login',
  '/register',
  '/forgot-password',
  '/reset-password',
  '/report-unsubscribe',
  '/account/new',
  '/account/:id',
  '/category',
  '/category/new',
  '/category/:id',
  '/recurring',
  '/recurring/new',
  '/recurring/confirm',
  '/recurring/:id',
  '/transaction/new',
  '/transaction/:id',
  '/space',
  '/space/new',
  '/space/join',
  '/space/contribute',
  '/space/contribution/:id',
  '/sessions',
  '/sign-in-methods',
  '/notifications',
  '/fx-rates',
  '/report',
  '/report-settings',
  '/join',
  '/rejections',
  '/erase-account',
  '/erase-personal-data',
  '/oauth/consent',
  '/connected-ai',
] as const

export type RouteTemplate = (typeof ROUTE_TEMPLATES)[number] | 'other'

/** The screen that a path or URL leads to, without anything that names a record or a user. */
export function routeTemplate(value: unknown): RouteTemplate {
  if (typeof value !== 'string') return 'other'
  const path = value.replace(/[?#].*$/s, '').replace(/^[a-z][a-z0-9+.-]*:\/\/[^/]*/i, '')
  const pieces = path.split('/').filter(Boolean)
  const template = `/${pieces.map((piece) => (UUID.test(piece) ? ':id' : piece)).join('/')}`
  return ROUTE_TEMPLATES.find((known) => known === template) ?? 'other'
}
