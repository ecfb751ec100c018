import type { PlainMessageKey } from '@/i18n'

/** The five tabs, in the order of the navigator and of both navigation bars. */
export const TAB_NAMES = ['index', 'transactions', 'quick', 'budget', 'more'] as const

export type TabName = (typeof TAB_NAMES)[number]

/** What the bars and screen readers call each tab. */
export const TAB_TITLE_KEY = {
  index: 'nav.home',
  transactions: 'nav.transactions',
  quick: 'nav.quick',
  budget: 'nav.budget',
  more: 'nav.more',
} as const satisfies Record<TabName, PlainMessageKey>

/** The tabs with an add button, and its test id on each. */
export const FAB_TEST_ID: Readonly<Partial<Record<string, string>>> = {
  '/': 'topbar-add-transaction',
  '/transactions': 'topbar-add-transaction-list',
}

export type TabHref = '/' | `/${Exclude<TabName, 'index'>}`

export const tabHref = (tab: TabName): TabHref => (tab === 'index' ? '/' : `/${tab}`)

/** The tab that a path is, or null for every other route. */
export const tabOfPath = (path: string): TabName | null =>
  TAB_NAMES.find((tab) => tabHref(tab) === path) ?? null

export const isTabPath = (path: string): path is TabHref => tabOfPath(path) !== null

type ColumnWidth = 'form' | 'content'

interface WideRoute {
  readonly path: string
  /** Matches the path alone, not the ones beneath it. */
  readonly exact?: true
  /** The tab that the side navigation highlights beside the route. */
  readonly tab: TabName
  /** Tabs that stay highlighted instead when the user came from them. */
  readonly from?: readonly TabName[]
  readonly width?: ColumnWidth
}

/** Where stack routes belong in the wide layout; the first match counts. */
export const WIDE_ROUTES: readonly WideRoute[] = [
  { path: '/transaction', tab: 'transactions', from: ['index', 'transactions'] },
  { path: '/account', tab: 'index' },
  { path: '/category', exact: true, tab: 'more', width: 'content' },
  { path: '/category', tab: 'more' },
  { path: '/recurring', tab: 'more', from: ['index'] },
  { path: '/space/contribute', tab: 'index', from: ['more'] },
  { path: '/space/contribution', tab: 'index', from: ['more'] },
  { path: '/space', tab: 'more' },
  { path: '/join', tab: 'more' },
  { path: '/report', exact: true, tab: 'transactions', from: ['budget'], width: 'content' },
  { path: '/report-settings', tab: 'more' },
  { path: '/fx-rates', tab: 'more', width: 'content' },
  { path: '/sessions', tab: 'more', width: 'content' },
  { path: '/sign-in-methods', tab: 'more' },
  { path: '/connected-ai', tab: 'more' },
  { path: '/notifications', tab: 'more' },
  { path: '/erase-account', tab: 'more' },
  { path: '/erase-personal-data', tab: 'more' },
  { path: '/rejections', tab: 'more' },
]

/** How the wide layout frames a path, given the tab that the user last stood on. */
export function wideRoute(
  path: string,
  lastTab: TabName | null = null,
): { tab: TabName | null; width: ColumnWidth } {
  const route = WIDE_ROUTES.find(
    (row) => row.path === path || (!row.exact && path.startsWith(`${row.path}/`)),
  )
  if (!route) return { tab: null, width: 'form' }
  const stays = lastTab !== null && route.from?.includes(lastTab)
  return { tab: stays ? lastTab : route.tab, width: route.width ?? 'form' }
}
