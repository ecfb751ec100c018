import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { startClientService } from '../../../testing/service/clientService'
import type { Service } from '../../../testing/service/server'
import { fetchPushPreferences } from '../api/dataApi'
import { deleteReportSubscriptionRequest, fetchReportSubscriptions } from '../api/reportsApi'
import { login } from '../api/signInApi'
import {
  changeReports,
  inTurn,
  keepPeriod,
  loadReportSettings,
  type ReportChange,
  setDetailed,
  turnOff,
  turnOn,
} from './subscriptions'

const LIST = '/reports/subscriptions'
const EMAIL = { spaceId: null, channel: 'email' } as const
const PUSH = { spaceId: null, channel: 'push' } as const

let service: Service
beforeAll(async () => {
  service = await startClientService()
})
afterAll(() => service.close())

let users = 0
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  users += 1
  const account = { email: `${users}@kavro.test`, password: 'long enough' }
  service.control.createAccount(account)
  await login(account)
  return () => {
    service.control.clearFaults()
    vi.restoreAllMocks()
  }
})

async function loaded() {
  const settings = await loadReportSettings(true)
  if (settings.status !== 'ready') throw new Error(settings.status)
  return settings.data
}

/** Runs a change on what the service holds now; gives the outcome and the reports there are then. */
async function change(...changes: ReportChange[]) {
  const { outcome, settings } = await changeReports(await loaded(), inTurn(changes))
  const after = await loaded()
  expect(settings).toEqual(after)
  const reports = after.subscriptions.map(({ channel, period }) => `${channel} ${period}`)
  return [outcome, ...reports]
}

test('a report changes its period without ever being off', async () => {
  await change(turnOn(EMAIL), setDetailed(null, true))
  expect(await change(keepPeriod(EMAIL, 'week'))).toEqual(['done', 'email week'])
  const [weekly] = (await loaded()).subscriptions
  expect(weekly?.detailed).toBe(true)

  service.control.fault({ path: `${LIST}/${weekly?.id}`, status: 500 })
  expect(await change(keepPeriod(EMAIL, 'month'))).toEqual(['failed', 'email week', 'email month'])
  expect(await change(keepPeriod(EMAIL, 'month'))).toEqual(['done', 'email month'])
})

test('the last push report takes the notifications with it, unless another device has one', async () => {
  await change(turnOn(PUSH))
  expect((await fetchPushPreferences()).reports).toBe(true)

  const before = await loaded()
  await change(turnOff(PUSH))
  expect((await fetchPushPreferences()).reports).toBe(false)

  await change(turnOn(PUSH))
  // This device still knows only the first report, which is gone.
  const { outcome, settings } = await changeReports(before, turnOff(PUSH))
  expect([outcome, settings]).toEqual(['done', { subscriptions: [], pushReports: true }])
  expect((await fetchPushPreferences()).reports).toBe(true)
})

test('a report stays on when its notifications can not be allowed', async () => {
  service.control.fault({ path: '/push/preferences', status: 500, times: 2 })
  const { outcome, settings } = await changeReports(
    { subscriptions: [], pushReports: false },
    turnOn(PUSH),
  )
  expect([outcome, settings.subscriptions.length]).toEqual(['push_flag_failed', 1])
})

test('a time zone that the service refuses is left out', async () => {
  vi.stubEnv('TZ', 'Europe/Paris')
  const before = await loaded()
  service.control.fault({ path: LIST, status: 400 })
  const { settings } = await changeReports(before, turnOn(EMAIL))
  expect(settings.subscriptions).toMatchObject([{ timeZone: null }])
  service.control.fault({ path: LIST, status: 400, times: 2 })
  expect((await changeReports(before, turnOn(PUSH))).outcome).toBe('failed')
  vi.unstubAllEnvs()
})

test('what another device did meanwhile is told, and holds up nothing', async () => {
  const before = await loaded()
  await change(turnOn(EMAIL))
  const { outcome, settings } = await changeReports(before, inTurn([turnOn(EMAIL), turnOn(PUSH)]))
  expect([outcome, settings.subscriptions.length]).toEqual(['refreshed_exists', 1])

  const now = await loaded()
  for (const { id } of await fetchReportSubscriptions()) await deleteReportSubscriptionRequest(id)
  expect((await changeReports(now, setDetailed(null, true))).outcome).toBe('refreshed_off')
})
