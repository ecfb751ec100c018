import { beforeEach, expect, test, vi } from 'vitest'
import { PUSH_DEFAULT_PREFERENCES, type PushPreferences } from '@/core'
import { createPushPreferences } from './pushPreferences'

/** The device and the service. */
const outside = vi.hoisted(() => ({
  permission: 'granted',
  save: async (sent: object): Promise<object> => ({ status: 'done', data: sent }),
  ask: async () => {},
  sent: [] as object[],
}))
vi.mock('@/services/push', () => ({
  pushPermission: { get: () => outside.permission },
  enablePush: () => outside.ask(),
  loadPushPreferences: async () => ({ status: 'ready', data: PUSH_DEFAULT_PREFERENCES }),
  savePushPreferences: (sent: object) => {
    outside.sent.push(sent)
    return outside.save(sent)
  },
}))

beforeEach(() => {
  outside.sent = []
  outside.permission = 'granted'
  outside.save = async (sent) => ({ status: 'done', data: sent })
})

async function opened() {
  const preferences = createPushPreferences()
  await preferences.reload()
  return {
    ...preferences,
    shown: () => {
      const { load, saveError } = preferences.state.get()
      return { ...(load.status === 'ready' && load.data), saveError }
    },
  }
}

const chosen = (changes: Partial<PushPreferences>) => ({ ...PUSH_DEFAULT_PREFERENCES, ...changes })

test('a choice that waits for the permission keeps those made meanwhile', async () => {
  outside.permission = 'undetermined'
  let allow = () => {}
  outside.ask = () => new Promise((resolve) => (allow = resolve))
  const { choose, shown } = await opened()
  const reports = choose('reports', true)
  await choose('showAmounts', true)
  await choose('newLogin', false)
  allow()
  await reports
  expect(shown()).toMatchObject({ reports: true, showAmounts: true, newLogin: false })
  expect(outside.sent.at(-1)).toEqual(chosen({ reports: true, showAmounts: true, newLogin: false }))
})

test('a choice shows at once, and goes back when it can not be saved', async () => {
  let answer = (_: object) => {}
  outside.save = () => new Promise((resolve) => (answer = resolve))
  const { choose, shown } = await opened()
  const saved = choose('recurring', false)
  await vi.waitFor(() => expect(shown()).toMatchObject({ recurring: false }))
  await choose('newLogin', false)
  answer({ status: 'offline' })
  await saved
  expect(shown()).toEqual({ ...PUSH_DEFAULT_PREFERENCES, saveError: 'offline' })
  expect(outside.sent).toEqual([chosen({ recurring: false })])
})
