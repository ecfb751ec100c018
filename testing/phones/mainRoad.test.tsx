import { afterAll, expect, jest, test } from '@jest/globals'
import { userEvent } from '@testing-library/react-native'
import { router } from 'expo-router'
import { renderRouter, screen, waitFor, within } from 'expo-router/testing-library'
import { AccessibilityInfo, Platform, type ViewProps } from 'react-native'
import { SCREEN_PATHS } from '@/platform/screens'
import { isTabPath } from '@/shell/navigation/tabPaths'
import { removeDevice } from './databaseClient'
import { layOutKeypad, typeOnKeypad } from './fingers'
import { roomAt } from './room'

// The app as phones get it, on a real database: from the first start to what people do every day.

// A phone held sideways, with a notch.
const NOTCH = 59
const SYSTEM_BAR = 21
jest.mock('react-native-safe-area-context', () => {
  const insets = { top: 0, bottom: SYSTEM_BAR, left: NOTCH, right: NOTCH }
  return {
    ...jest.requireActual<object>('react-native-safe-area-context'),
    useSafeAreaInsets: () => insets,
  }
})

const user = userEvent.setup()

const first = async (testID: string) => {
  const [found] = await screen.findAllByTestId(testID)
  if (!found) throw new Error(`no ${testID}`)
  return found
}
const press = async (testID: string) => user.press(await first(testID))
const type = async (testID: string, text: string) => user.type(await first(testID), text)
const shows = async (testID: string, text: RegExp) => within(await first(testID)).findByText(text)

const readerStops = jest.mocked(AccessibilityInfo.sendAccessibilityEvent).mock

/**
 * Where screen readers were led in vain: on phones, a view that only groups others has none of its
 * own, and TalkBack passes by what isn't an element.
 */
const unreachableStops = () =>
  readerStops.calls
    .map(([view]): ViewProps => ('props' in view ? Object(view.props) : {}))
    .map(({ accessible, collapsable }) => ({ accessible, collapsable }))
    .filter((stop) => !stop.accessible && (Platform.OS !== 'ios' || stop.collapsable !== false))

/** Screens that open without a record, a link or an assistant. */
const PLAIN_SCREENS = SCREEN_PATHS.filter(
  (path) =>
    !isTabPath(path) &&
    !/:id|^\/(oauth|reset-password|report-unsubscribe|recurring\/confirm|connected-ai)/.test(path),
)

afterAll(removeDevice)

test('the main road', async () => {
  // The router's helper stops the clock, which a real database can't do without.
  jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)
  const app = renderRouter('src/routes')
  await app
  await press('consent-not-now')

  await press('home-setup-account-action')
  await type('account-name', 'Wallet')
  await type('account-balance', '300')
  await press('account-save')
  await shows('home-balance-tile', /300\.00/)
  for (const part of ['home-balance-tile', 'nav-index', 'status-dock']) {
    expect(roomAt('Left', await first(part))).toBeGreaterThanOrEqual(NOTCH)
    expect(roomAt('Right', await first(part))).toBeGreaterThanOrEqual(NOTCH)
  }

  await press('home-setup-limit-action')
  await press('period-limit-edit')
  await type('period-limit', '3100')
  await press('period-limit-save')
  await shows('period-limit-value', /3,100\.00/)

  await press('nav-index')
  await press('topbar-add-transaction')
  await layOutKeypad()
  await typeOnKeypad('5', '0')
  await press('tx-amount-done')
  // A panel takes no touch in its first moment.
  await waitFor(async () => {
    const groceries = screen.queryByRole('radio', { name: 'Groceries' })
    if (groceries) await user.press(groceries)
    within(screen.getByTestId('tx-category')).getByText(/Groceries/)
  })
  await press('tx-save')
  await shows('home-balance-tile', /250\.00/)

  await press('home-can-i-spend')
  await type('can-i-spend-amount', '20')
  await user.press(screen.getByRole('radio', { name: 'Groceries' }))
  const stopsBefore = readerStops.calls.length
  await user.press(screen.getByText('Check'))
  await first('can-i-spend-verdict')
  await waitFor(() => expect(readerStops.calls.length).toBeGreaterThan(stopsBefore))
  expect(unreachableStops()).toEqual([])
  await press('can-i-spend-close')

  await press('nav-transactions')
  await shows('tx-summary-expense', /50\.00/)

  router.push('/join')
  expect(roomAt('Bottom', await first('join-link-manual'))).toBeGreaterThanOrEqual(SYSTEM_BAR)
  router.back()

  for (const path of PLAIN_SCREENS) {
    router.push(path)
    await waitFor(() => expect(app.getPathname()).toBe(path))
    expect(screen.queryByTestId('route-error')).toBeNull()
    router.back()
    await waitFor(() => expect(app.getPathname()).not.toBe(path))
  }
})
