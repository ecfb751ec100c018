import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { bootResult, publishBootOutcome } from '@/data/owner/bootOutcome'
import { localOwner } from '@/data/owner/owner'
import { clearSession, setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { signOut } from './signOut'

/** A phone whose push service and Google answer when the test lets them. */
const phone = vi.hoisted(() => ({ unregister: vi.fn(), leaveGoogle: vi.fn() }))
vi.mock('@/platform/notifications', () => ({
  findNotifications: () => ({ dismissAll: async () => {}, unregister: phone.unregister }),
}))
vi.mock('@/platform/googleId', () => ({ findGoogleId: () => ({ signOut: phone.leaveGoogle }) }))
vi.mock('@/platform/buildSettings', async (original) => ({
  ...(await original<object>()),
  GOOGLE_WEB_CLIENT_ID: 'client',
}))

let data: TestData
beforeEach(async () => {
  installFakeService(() => answer(204))
  data = await openTestData({ owner: null })
  localOwner.set('ann')
  publishBootOutcome('awaiting-account')
  await signInAs('ann')
})
afterEach(async () => {
  vi.useRealTimers()
  await clearSession()
  await data.close()
})

const signInAs = (userId: string) =>
  setSession({ userId, email: 'a@kavro.test', accessToken: 'a', refreshToken: 'r' })
const state = () => [localOwner.get(), bootResult.get().outcome]

test('the end of a sign-out leaves the device to whoever has signed in meanwhile', async () => {
  let release = () => {}
  phone.unregister.mockReturnValue(new Promise<void>((resolve) => (release = resolve)))
  const leaving = signOut()
  await vi.waitFor(() => expect(phone.unregister).toHaveBeenCalled())
  await signInAs('ben')
  localOwner.set('ben')
  release()
  await leaving
  expect(state()).toEqual(['ben', 'awaiting-account'])
})

test('neither the push service nor Google holds up a sign-out', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const steps = [phone.unregister, phone.leaveGoogle]
  for (const step of steps) step.mockReset().mockReturnValue(new Promise(() => {}))
  const leaving = signOut()
  for (const step of steps) {
    await vi.waitFor(() => expect(step).toHaveBeenCalled())
    vi.advanceTimersByTime(4000)
  }
  vi.useRealTimers()
  await leaving
  expect(state()).toEqual([expect.not.stringMatching('ann'), 'local'])
})
