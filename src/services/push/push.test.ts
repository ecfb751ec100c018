import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Notifications, PermissionAnswer, TapResponse } from '@/platform/notifications'

/** A phone whose push service writes down what is asked of it. */
const phone = vi.hoisted(() => {
  const state = {
    supported: true,
    permission: { granted: true, status: 'granted', canAskAgain: true },
    token: 'token-1',
    failing: '',
    launch: null as TapResponse | null,
    log: [] as string[],
    tap: (_: TapResponse) => {},
    newToken: (_: unknown) => {},
    comeBack: () => {},
  }
  const step = async (name: string) => {
    state.log.push(name)
    if (state.failing === name) throw new Error(`${name} refused`)
  }
  const notifications: Notifications = {
    readPermission: async (): Promise<PermissionAnswer> => state.permission,
    async requestPermission() {
      await step('ask')
      return state.permission
    },
    setChannel: async () => {},
    deviceToken: async () => state.token,
    onDeviceToken(listener) {
      state.newToken = listener
      return () => {}
    },
    showInForeground: () => {},
    takeLaunchResponse: () => state.launch,
    onTap(listener) {
      state.tap = listener
      return () => {}
    },
    dismissAll: () => step('dismiss'),
    unregister: () => step('unregister'),
  }
  return { state, step, notifications }
})

vi.mock('@/platform/notifications', () => ({
  findNotifications: () => (phone.state.supported ? phone.notifications : null),
}))
vi.mock('@/platform/foreground', () => ({
  subscribeAppForeground(callback: () => void) {
    phone.state.comeBack = callback
    return () => {}
  },
}))
vi.mock('../api/dataApi', () => ({
  registerPushDeviceRequest: ({ token }: { token: string }) => phone.step(`send ${token}`),
  unregisterPushDeviceRequest: () => phone.step('release'),
}))

const fresh = { supported: true, token: 'token-1', failing: '', launch: null }

beforeEach(() => {
  Object.assign(phone.state, fresh, {
    permission: { granted: true, status: 'granted', canAskAgain: true },
    log: [],
  })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

afterEach(() => {
  vi.restoreAllMocks()
})

/** Push in a freshly started process; the device's own storage is empty. */
async function freshPush() {
  vi.resetModules()
  const { configureAuth } = await import('../request/runtime')
  const { createMemoryTokenStore } = await import('../request/tokenStore')
  const { clearSession, setSession } = await import('../session/session')
  configureAuth({ store: createMemoryTokenStore(), fetchImpl: fetch, baseUrl: '' })
  const push = await import('.')
  const opened: string[] = []
  return {
    ...push,
    opened,
    start: () =>
      push.startPush({ navigate: (href) => opened.push(href), channelName: (channel) => channel }),
    signIn: (userId: string) =>
      setSession({ userId, email: 'a@b.c', accessToken: 'a', refreshToken: 'r' }),
    signOut: clearSession,
    /** What the device and the service were asked since the last look, once all is done. */
    async asked() {
      await new Promise((resolve) => setTimeout(resolve, 5))
      return phone.state.log.splice(0)
    },
  }
}

it('registers each user once, and clears the device after each', async () => {
  const push = await freshPush()
  await push.signIn('ann')
  const stop = push.start()
  expect(await push.asked()).toEqual(['send token-1'])
  expect(await push.registerPushDevice()).toBe('skipped')

  stop()
  push.start()
  phone.state.newToken('token-2')
  expect(await push.asked()).toEqual(['send token-2'])

  await push.signOut()
  expect(await push.asked()).toEqual(['dismiss', 'unregister'])
  phone.state.newToken('token-3')
  await push.signIn('ann')
  expect(await push.asked()).toEqual(['send token-1'])
})

it('finishes an interrupted clearing before anyone else is registered', async () => {
  const push = await freshPush()
  push.start()
  await push.signIn('ann')
  await push.asked()
  phone.state.failing = 'unregister'
  await push.signOut()
  expect(await push.asked()).toEqual(['dismiss', 'unregister'])

  phone.state.failing = ''
  await push.signIn('bob')
  expect(await push.asked()).toEqual(['dismiss', 'unregister', 'send token-1'])
})

it('tries a refused registration again', async () => {
  const push = await freshPush()
  await push.signIn('ann')
  phone.state.failing = 'send token-1'
  expect(await push.registerPushDevice()).toBe('failed')
  phone.state.failing = ''
  expect(await push.registerPushDevice()).toBe('registered')
})

it('registers once pushes are allowed in the settings of the system', async () => {
  const push = await freshPush()
  phone.state.permission = { granted: false, status: 'denied', canAskAgain: false }
  await push.signIn('ann')
  push.start()
  expect(await push.asked()).toEqual([])
  phone.state.permission.granted = true
  phone.state.comeBack()
  expect(await push.asked()).toEqual(['send token-1'])
  phone.state.comeBack()
  expect(await push.asked()).toEqual([])
})

it('offers pushes only while they can be allowed and were not declined', async () => {
  const push = await freshPush()
  phone.state.permission = { granted: false, status: 'denied', canAskAgain: true }
  expect(await push.shouldOfferPush('shared')).toBe(false)
  await push.signIn('ann')
  expect(await push.shouldOfferPush('shared')).toBe(true)
  await push.declinePushOffer('shared')
  expect(await push.shouldOfferPush('shared')).toBe(false)
  expect(await push.shouldOfferPush('security')).toBe(true)
  phone.state.permission.canAskAgain = false
  expect(await push.enablePush()).toBe('blocked')
  expect(await push.shouldOfferPush('security')).toBe(false)
  expect(await push.asked()).toEqual(['ask'])
})

it('does nothing in a build without push', async () => {
  phone.state.supported = false
  const push = await freshPush()
  await push.signIn('ann')
  push.start()()
  expect(await push.enablePush()).toBe('unsupported')
  expect(await push.registerPushDevice()).toBe('skipped')
  await push.releasePushDevice()
  await push.clearDevicePush()
  expect(push.pushPermission.get()).toBe('unsupported')
  expect(await push.asked()).toEqual([])
})

it('opens only listed screens, and only for the signed-in', async () => {
  const push = await freshPush()
  const remote = { remoteMessage: { data: { url: '/report' } } }
  phone.state.launch = { data: { url: '/sessions' }, trigger: null }
  push.start()
  await push.signIn('ann')
  phone.state.tap({ data: { url: '/sessions' }, trigger: remote })
  phone.state.tap({ data: { title: 'x' }, trigger: remote })
  phone.state.tap({ data: null, trigger: { type: 'push', payload: { aps: {}, url: '/space' } } })
  phone.state.tap({ data: { url: '/space/new' }, trigger: null })
  phone.state.tap({ data: null, trigger: undefined })
  expect(push.opened).toEqual(['/login', '/sessions', '/report', '/space', '/', '/'])
})
