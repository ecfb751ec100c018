import {
  REPORT_UNSUBSCRIBE_ROUTE,
  REPORT_UNSUBSCRIBE_TOKEN_PARAM,
  RESET_LINK_TOKEN_PARAM,
  RESET_PASSWORD_ROUTE,
  SIGN_IN_METHODS_ROUTE,
} from '@/core'
import type { StandaloneExit, StandalonePage } from './pageAddress.ts'

export type { StandaloneExit, StandalonePage } from './pageAddress.ts'

const PAGES: readonly { path: string; page: StandalonePage; param: string }[] = [
  { path: RESET_PASSWORD_ROUTE, page: 'reset-password', param: RESET_LINK_TOKEN_PARAM },
  {
    path: REPORT_UNSUBSCRIBE_ROUTE,
    page: 'report-unsubscribe',
    param: REPORT_UNSUBSCRIBE_TOKEN_PARAM,
  },
]

const EXITS: Readonly<Record<StandaloneExit, string>> = {
  login: '/login',
  forgot: '/forgot-password',
  methods: SIGN_IN_METHODS_ROUTE,
  home: '/',
}

type Opened = { page: StandalonePage; token: string | null }

/** Reads the address, and takes the token out of it: neither the bar nor the history keeps it. */
function readAddress({ location, history }: Window): Opened | null {
  const { pathname, hash, search } = location
  const known = PAGES.find(({ path }) => path === pathname.replace(/\/$/, ''))
  if (!known) return null
  const inFragment = new URLSearchParams(hash.slice(1)).get(known.param)
  const token = inFragment || new URLSearchParams(search).get(known.param) || null
  history.replaceState(null, '', known.path)
  return { page: known.page, token }
}

// Read when the module loads, since the router remembers the address that it finds.
const opened = globalThis.window ? readAddress(window) : null

export const standalonePage = (): StandalonePage | null => opened?.page ?? null

export const pageToken = (): string | null => opened?.token ?? null

/** The page gives up its place in the history: its link has served its turn. */
export const leaveStandalone = (to: StandaloneExit): void => window.location.replace(EXITS[to])
