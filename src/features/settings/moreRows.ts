import type { PlainMessageKey } from '@/i18n'
import { MCP_UI_ENABLED } from '@/services'
import { openCategoryList } from '@/shell/navigation/categories'
import { openConnectedAi } from '@/shell/navigation/connectedAi'
import { openFxRates } from '@/shell/navigation/fxRates'
import { openNotifications } from '@/shell/navigation/notifications'
import { openRecurringList } from '@/shell/navigation/recurring'
import { openReportSettings } from '@/shell/navigation/report'
import { openSessions } from '@/shell/navigation/sessions'
import { openSignInMethods } from '@/shell/navigation/signInMethods'
import { openSpace } from '@/shell/navigation/space'

/** Who looks at the More tab. */
type Viewer = { signedIn: boolean; hasSignInMethods: boolean }

/** A row that leads to a screen. */
type MoreRow = {
  title: PlainMessageKey
  testID: string
  open: () => void
  isFor: (viewer: Viewer) => boolean
}

const everyone = () => true
const signedIn = (viewer: Viewer) => viewer.signedIn

const ROWS: readonly MoreRow[] = [
  {
    title: 'categories.title',
    testID: 'more-categories',
    open: openCategoryList,
    isFor: everyone,
  },
  { title: 'space.entry', testID: 'more-space', open: openSpace, isFor: everyone },
  { title: 'recurring.title', testID: 'more-recurring', open: openRecurringList, isFor: everyone },
  { title: 'fx.settings.title', testID: 'more-fx-rates', open: openFxRates, isFor: everyone },
  {
    title: 'reportSettings.title',
    testID: 'more-report-settings',
    open: openReportSettings,
    isFor: signedIn,
  },
  { title: 'sessions.title', testID: 'more-sessions', open: openSessions, isFor: signedIn },
  {
    title: 'mcp.settings.title',
    testID: 'more-connected-ai',
    open: openConnectedAi,
    isFor: (viewer) => viewer.signedIn && MCP_UI_ENABLED,
  },
  {
    title: 'signInMethods.title',
    testID: 'more-sign-in-methods',
    open: openSignInMethods,
    isFor: (viewer) => viewer.signedIn && viewer.hasSignInMethods,
  },
  {
    title: 'notifications.title',
    testID: 'more-notifications',
    open: openNotifications,
    isFor: signedIn,
  },
]

export const moreRows = (viewer: Viewer): readonly MoreRow[] =>
  ROWS.filter(({ isFor }) => isFor(viewer))
