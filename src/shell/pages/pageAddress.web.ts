import {
  REPORT_UNSUBSCRIBE_ROUTE,
  REPORT_UNSUBSCRIBE_TOKEN_PARAM,
  RESET_LINK_TOKEN_PARAM,
  RESET_PASSWORD_ROUTE,
  SIGN_IN_METHODS_ROUTE,
} from '@/core'
import { createTabStore } from '@/platform/tabStore'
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

// All of this runs when the module loads, since the router remembers the address that it finds.
const here = globalThis.window?.location.pathname.replace(/\/$/, '')
const opened = PAGES.find(({ path }) => path === here)

export const standalonePage = (): StandalonePage | null => opened?.page ?? null

const asIs = (token: string) => token
export const pageToken = createTabStore(`kavro.page-token${here}`, asIs, asIs)

/** Takes the token out of the address: neither the bar nor the history keeps it. */
function readAddress(
  { location, history }: Window,
  { path, param }: { path: string; param: string },
) {
  const inFragment = new URLSearchParams(location.hash.slice(1)).get(param)
  const token = inFragment || new URLSearchParams(location.search).get(param)
  if (token) pageToken.set(token)
  history.replaceState(null, '', path)
}

if (opened) {
  readAddress(window, opened)
  // A link opened where the last one was changes the page's address without loading it.
  window.addEventListener('hashchange', () => window.location.reload())
}

/** The page gives up its place in the history: its link has served its turn. */
export const leaveStandalone = (to: StandaloneExit): void => window.location.replace(EXITS[to])
