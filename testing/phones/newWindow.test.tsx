import { afterAll, expect, jest, test } from '@jest/globals'
import { userEvent } from '@testing-library/react-native'
import { router } from 'expo-router'
import { renderRouter, screen, waitFor } from 'expo-router/testing-library'
import { type AlertStatic, AppState } from 'react-native'
import { API_PATHS } from '@/core'
import { createQuickQuery } from '@/data/access/quickQueries'
import { getUserSettings } from '@/data/access/settings'
import { localOwner } from '@/data/owner/owner'
import { isAuthenticated } from '@/services'
import { answer, installFakeService } from '@/services/testing/fakeService'
import { signingIn } from '@/sync'
import { removeDevice } from './databaseClient'

const mockDialogs = jest.fn<AlertStatic['alert']>()
jest.mock('react-native/Libraries/Alert/Alert', () => ({
  __esModule: true,
  default: { alert: mockDialogs },
}))

const user = userEvent.setup()
const ANN = {
  id: '0f8fad5b-d9cb-469f-a165-70867728950e',
  email: 'ann@kavro.test',
  createdAt: '2026-01-01',
}

afterAll(removeDevice)

test('the answer to a sign-in’s question counts in a window that Android has built meanwhile', async () => {
  AppState.currentState = 'active'
  // The router's helper stops the clock, which a real database can't do without.
  jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)
  await renderRouter('src/routes')
  await user.press(await screen.findByTestId('consent-not-now'))
  await screen.findByTestId('nav-bar')
  await createQuickQuery({ label: 'Lunch', amount: 5, currency: 'USD' })
  const account = { hasData: true, mainCurrency: (await getUserSettings())?.mainCurrency }
  const tokens = { accessToken: 'access', refreshToken: 'refresh' }
  installFakeService(({ path }) =>
    path === API_PATHS.login ? answer(200, { user: ANN, tokens, account }) : answer(503),
  )

  router.push('/login')
  await user.type(await screen.findByTestId('auth-email'), ANN.email)
  await user.type(screen.getByTestId('auth-password'), 'long enough')
  await user.press(screen.getByTestId('auth-submit'))
  await waitFor(() => expect(mockDialogs).toHaveBeenCalled())

  await screen.unmount()
  await renderRouter('src/routes')
  await screen.findByTestId('nav-bar')
  mockDialogs.mock.lastCall?.[2]?.[0]?.onPress?.()
  await waitFor(() => expect(signingIn.get()).toBe(false))
  expect([isAuthenticated(), localOwner.get()]).toEqual([true, ANN.id])
})
