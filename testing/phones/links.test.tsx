import { afterAll, jest, test } from '@jest/globals'
import { userEvent } from '@testing-library/react-native'
import { renderRouter, screen } from 'expo-router/testing-library'
import { Linking } from 'react-native'
import { removeDevice } from './databaseClient'

const LINK = 'https://kavro.example/join#code=AB12-CD34'

afterAll(removeDevice)

test('an invitation brings its code, also to an app that Back had closed', async () => {
  // The router's helper stops the clock, which a real database can't do without.
  jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)
  const system = jest.mocked(Linking.getInitialURL).mockResolvedValue(null)
  await renderRouter('src/routes')
  await userEvent.press(await screen.findByTestId('consent-not-now'))
  await screen.findByTestId('nav-bar')

  // Android ends the window and keeps the code running.
  await screen.unmount()
  system.mockResolvedValue(LINK)
  await renderRouter('src/routes', { initialUrl: '/join' })
  await screen.findByTestId('join-link-login')
})
