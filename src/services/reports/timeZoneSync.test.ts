import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { setSession } from '../session/session'
import { answer, installFakeService } from '../testing/fakeService'
import { startReportTimeZoneSync } from './timeZoneSync'

const device = vi.hoisted(() => ({ wake: () => {} }))
vi.mock('@/platform/foreground', () => ({
  subscribeAppForeground: (callback: () => void) => {
    device.wake = callback
    return () => {}
  },
}))

const subscription = (digit: number, timeZone: string | null) => ({
  id: `00000000-0000-4000-8000-00000000000${digit}`,
  spaceId: null,
  channel: 'email',
  period: 'month',
  detailed: false,
  timeZone,
  lastPeriodKey: '2026-01',
  createdAt: '',
  updatedAt: '',
})

const signIn = (userId: string) =>
  setSession({ userId, email: 'a', accessToken: 'a1', refreshToken: 'r1' })

let stop = () => {}

beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Tokyo')
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  stop()
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

/** A service with these zones; `asked` tells what it was asked since the last look. */
async function serviceWith(userId: string, zones: (string | null)[]) {
  const service = installFakeService(({ method }) =>
    method === 'GET'
      ? answer(
          200,
          zones.map((zone, index) => subscription(index, zone)),
        )
      : answer(200, subscription(0, null)),
  )
  await signIn(userId)
  return Object.assign(service, {
    async asked() {
      await new Promise((resolve) => setTimeout(resolve, 10))
      return service.calls
        .splice(0)
        .map(({ method, path, body }) => (method === 'GET' ? 'list' : [path.at(-1), body]))
    },
  })
}

const moved = (digit: number) => [String(digit), { timeZone: 'Asia/Tokyo' }]

it('moves the reports of other clocks to this zone, once a run', async () => {
  const service = await serviceWith('anna', ['Asia/Seoul', 'Europe/Paris', null, 'Middle/Earth'])
  stop = startReportTimeZoneSync()
  expect(await service.asked()).toEqual(['list', moved(1), moved(2), moved(3)])
  device.wake()
  expect(await service.asked()).toEqual([])
})

it('tries again on the next occasion only when the service was out of reach', async () => {
  const service = await serviceWith('boris', ['Europe/Paris'])
  const { respond } = service
  service.respond = () => Promise.reject(new TypeError('no network'))
  stop = startReportTimeZoneSync()
  expect(await service.asked()).toEqual(['list'])
  service.respond = (call) => (call.method === 'GET' ? respond(call) : answer(500))
  device.wake()
  expect(await service.asked()).toEqual(['list', moved(0)])
  device.wake()
  expect(await service.asked()).toEqual([])
})

it("leaves off when somebody else signs in, and goes on with that one's reports", async () => {
  const service = await serviceWith('clara', ['Europe/Paris', 'Europe/Paris'])
  const { respond } = service
  service.respond = async (call) => {
    if (call.method === 'PATCH' && service.calls.length === 2) await signIn('dora')
    return respond(call)
  }
  stop = startReportTimeZoneSync()
  expect(await service.asked()).toEqual(['list', moved(0), 'list', moved(0), moved(1)])
})

it('takes a device in UTC as one that was never set up', async () => {
  vi.stubEnv('TZ', 'Etc/UTC')
  const service = await serviceWith('emil', ['Europe/Paris', null])
  stop = startReportTimeZoneSync()
  expect(await service.asked()).toEqual([])
})
