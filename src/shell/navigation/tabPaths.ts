import type { PlainMessageKey } from '@/i18n'
import { SCREENS, screenOf, TAB_NAMES, type TabName } from '@/platform/screens'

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

type TabHref = '/' | `/${Exclude<TabName, 'index'>}`

export const tabHref = (tab: TabName): TabHref => (tab === 'index' ? '/' : `/${tab}`)

/** The tab that a path is, or null for every other route. */
export const tabOfPath = (path: string): TabName | null =>
  TAB_NAMES.find((tab) => tabHref(tab) === path) ?? null

export const isTabPath = (path: string): path is TabHref => tabOfPath(path) !== null

/** How the wide layout frames a path, given the tab that the user last stood on. */
export function wideRoute(
  path: string,
  lastTab: TabName | null = null,
): { tab: TabName | null; width: 'form' | 'content' } {
  const screen = screenOf(path)
  const { tab = null, from, width = 'form' } = screen ? SCREENS[screen] : {}
  const stays = lastTab !== null && from?.includes(lastTab)
  return { tab: stays ? lastTab : tab, width }
}
