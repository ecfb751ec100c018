/** The five tabs, in the order of the navigator and of both navigation bars. */
export const TAB_NAMES = ['index', 'transactions', 'quick', 'budget', 'more'] as const
export type TabName = (typeof TAB_NAMES)[number]

type Screen = {
  /** The tab that the side navigation highlights beside the screen; without one it stands alone. */
  readonly tab?: TabName
  /** Tabs that stay highlighted instead when the user came from them. */
  readonly from?: readonly TabName[]
  /** The column of the wide layout, a narrow one unless it is for "content". */
  readonly width?: 'content'
  /** Where closing leads when nothing stands behind the screen; home unless it says so. */
  readonly closesTo?: string
}

/** Every screen by its path; ":id" stands for any record. */
const TABLE = {
  '/': {},
  '/transactions': {},
  '/quick': {},
  '/budget': {},
  '/more': {},

  '/login': {},
  '/register': {},
  '/forgot-password': {},
  '/reset-password': {},
  '/report-unsubscribe': {},
  '/oauth/consent': {},

  '/transaction/new': { tab: 'transactions', from: ['index'], closesTo: '/transactions' },
  '/transaction/:id': { tab: 'transactions', from: ['index'], closesTo: '/transactions' },
  '/account/new': { tab: 'index', closesTo: '/more' },
  '/account/:id': { tab: 'index', closesTo: '/more' },
  '/category': { tab: 'more', width: 'content', closesTo: '/more' },
  '/category/new': { tab: 'more', closesTo: '/category' },
  '/category/:id': { tab: 'more', closesTo: '/category' },
  '/recurring': { tab: 'more', from: ['index'], width: 'content', closesTo: '/more' },
  '/recurring/new': { tab: 'more', from: ['index'], closesTo: '/recurring' },
  '/recurring/confirm': { tab: 'more', from: ['index'], closesTo: '/recurring' },
  '/recurring/:id': { tab: 'more', from: ['index'], closesTo: '/recurring' },

  '/space': { tab: 'more', closesTo: '/more' },
  '/space/new': { tab: 'more', closesTo: '/space' },
  '/space/join': { tab: 'more', closesTo: '/space' },
  '/space/contribute': { tab: 'index', from: ['more'], closesTo: '/space' },
  '/space/contribution/:id': { tab: 'index', from: ['more'], closesTo: '/space' },
  '/join': { tab: 'more', closesTo: '/space' },

  '/report': { tab: 'transactions', from: ['budget'], width: 'content' },
  '/report-settings': { tab: 'more', closesTo: '/more' },
  '/fx-rates': { tab: 'more', width: 'content' },
  '/notifications': { tab: 'more', closesTo: '/more' },
  '/rejections': { tab: 'more' },
  '/sessions': { tab: 'more', width: 'content' },
  '/sign-in-methods': { tab: 'more' },
  '/connected-ai': { tab: 'more' },
  '/erase-account': { tab: 'more' },
  '/erase-personal-data': { tab: 'more' },
} as const satisfies Record<string, Screen>

export type ScreenPath = keyof typeof TABLE

export const SCREENS: Readonly<Record<ScreenPath, Screen>> = TABLE
export const SCREEN_PATHS: readonly string[] = Object.keys(TABLE)

export const isScreenPath = (path: string): path is ScreenPath => Object.hasOwn(SCREENS, path)

/** The screen that a path leads to, without its query; null when there is none. */
export function screenOf(path: string): ScreenPath | null {
  const pieces = path
    .replace(/[?#].*$/s, '')
    .split('/')
    .filter(Boolean)
  const exact = `/${pieces.join('/')}`
  if (isScreenPath(exact)) return exact
  const record = `/${[...pieces.slice(0, -1), ':id'].join('/')}`
  return pieces.length > 1 && isScreenPath(record) ? record : null
}
