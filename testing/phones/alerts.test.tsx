import { expect, jest, test } from '@jest/globals'
import { type AlertStatic, AppState, type AppStateStatus } from 'react-native'
import { askAboutData } from '@/features/signIn/dataQuestion'
import { i18n } from '@/i18n'

const mockDialogs = jest.fn<AlertStatic['alert']>()
jest.mock('react-native/Libraries/Alert/Alert', () => ({
  __esModule: true,
  default: { alert: mockDialogs },
}))

const listeners = new Set<(state: AppStateStatus) => void>()

/** The app goes to the background, or comes back. */
function turn(state: AppStateStatus) {
  AppState.currentState = state
  for (const tell of [...listeners]) tell(state)
}

test('the question of a sign-in waits for a user who is in another app, and for the answer', async () => {
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
    listeners.add(listener)
    return { remove: () => void listeners.delete(listener) }
  })
  turn('background')
  const question = { kind: 'choice', accountCurrency: 'EUR', choices: ['keep', 'replace'] } as const
  const answer = askAboutData(question, i18n.t)
  // Android would lose it.
  expect(mockDialogs).not.toHaveBeenCalled()
  turn('active')
  expect(mockDialogs).toHaveBeenCalledTimes(1)

  // For another text size Android builds the window anew, without the dialog.
  turn('background')
  mockDialogs.mock.lastCall?.[3]?.onDismiss?.()
  turn('active')
  expect(mockDialogs).toHaveBeenCalledTimes(2)
  mockDialogs.mock.lastCall?.[2]?.[1]?.onPress?.()
  expect(await answer).toBe('replace')
})
