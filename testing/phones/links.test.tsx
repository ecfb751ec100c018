import { afterAll, beforeEach, expect, jest, test } from '@jest/globals'
import { act, userEvent } from '@testing-library/react-native'
import { router } from 'expo-router'
import { renderRouter, screen, waitFor } from 'expo-router/testing-library'
import { Linking } from 'react-native'
import { db } from '@/data/database'
import { ownerId } from '@/data/owner/owner'
import { SCREEN_PATHS } from '@/platform/screens'
import { setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import { isTabPath } from '@/shell/navigation/tabPaths'
import { type SampleTable, sampleRow } from '../data/samples'
import { removeDevice } from './databaseClient'

const LINK = 'https://kavro.example/join#code=AB12-CD34'

/** What only browsers show. */
const LEADS_HOME = /^\/(reset-password|report-unsubscribe|oauth|connected-ai)/

const user = userEvent.setup()
const system = jest.mocked(Linking.getInitialURL)
const press = async (testID: string) => user.press(await screen.findByTestId(testID))

beforeEach(() => {
  // The router's helper stops the clock, which a real database can't do without.
  jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)
})
afterAll(removeDevice)

test('an invitation brings its code, also to an app that Back had closed', async () => {
  system.mockResolvedValue(null)
  await renderRouter('src/routes')
  await press('consent-not-now')
  await screen.findByTestId('nav-bar')

  // Android ends the window and keeps the code running.
  await screen.unmount()
  system.mockResolvedValue(LINK)
  await renderRouter('src/routes', { initialUrl: '/join' })
  await screen.findByTestId('join-link-login')
})

test('whoever has joined by a link gets from the shared budget to the tabs', async () => {
  const space = sampleRow('spaces', ownerId())
  const member = { ...sampleRow('spaceMembers', ownerId()), spaceId: space.id }
  installFakeService(({ path }) =>
    path.endsWith('/accept') ? answer(200, { spaceId: space.id }) : answer(500),
  )
  const app = renderRouter('src/routes', { initialUrl: '/join' })
  await app
  await screen.findByTestId('join-link-login')
  await setSession({ userId: ownerId(), email: 'ben', accessToken: 'a', refreshToken: 'r' })
  await user.type(await screen.findByTestId('space-display-name'), 'Ben')
  await press('space-join-submit')
  await screen.findByTestId('space-pending')
  await db.insertInto<SampleTable>('spaces').values(space).execute()
  await db.insertInto<SampleTable>('spaceMembers').values(member).execute()

  await screen.findByTestId('space-owner')
  await press('overlay-header-back')
  await press('nav-index')
  await waitFor(() => expect(app.getPathname()).toBe('/'))
})

test('each screen that a link has opened alone leads to the tabs', async () => {
  const app = renderRouter('src/routes')
  await app
  await screen.findByTestId('nav-bar')
  const shown = () => app.getPathname()
  for (const path of SCREEN_PATHS.filter((path) => !isTabPath(path) && !LEADS_HOME.test(path))) {
    router.replace(path.replace(':id', 'gone'))
    await waitFor(() => expect(screen.queryByTestId('nav-bar')).toBeNull())
    // A form leads to its list, and that to the tabs.
    while (!isTabPath(shown())) {
      expect(router.canGoBack()).toBe(false)
      const from = shown()
      const [out] = await screen.findAllByRole('button', { name: /^(Back|Close)$/ })
      if (out) await user.press(out)
      await waitFor(() => expect(shown()).not.toBe(from))
    }
    await screen.findByTestId('nav-bar')
  }
})

test('a link that leads home from a running app opens no second set of tabs', async () => {
  const app = renderRouter('src/routes')
  await app
  await screen.findByTestId('nav-bar')
  const isHome = () =>
    waitFor(() => expect([app.getPathname(), router.canGoBack()]).toEqual(['/', false]))
  await act(() => router.push('/mistyped'))
  await press('not-found-home')
  await isHome()
  await act(() => router.push('/reset-password'))
  await isHome()
})
