import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { login } from '@/services'
import {
  confirmEmailVerificationRequest,
  sendEmailVerificationRequest,
} from '@/services/api/reportsApi'
import { keepPeriod, turnOff, turnOn } from '@/services/reports/subscriptions'
import { startClientService } from '../../../../testing/service/clientService'
import type { Service } from '../../../../testing/service/server'
import { channelRow, hiddenDuplicates } from './channelRows'
import { createReportSettings } from './reportSettings'

const LIST = '/reports/subscriptions'
const EMAIL = { spaceId: null, channel: 'email' } as const
const PUSH = { spaceId: null, channel: 'push' } as const

let service: Service
beforeAll(async () => {
  service = await startClientService()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterAll(() => service.close())

/** The settings of a new user, whose address isn't verified. */
async function openSettings(email: string) {
  const account = { email, password: 'long enough' }
  service.control.createAccount({ ...account, emailVerified: false })
  await login(account)
  const settings = createReportSettings(true)
  await settings.reload()
  return {
    ...settings,
    reports() {
      const { load } = settings.state.get()
      if (load.status !== 'ready') return load.status
      return load.data.subscriptions.map(({ channel, period }) => `${channel} ${period}`)
    },
    async verify() {
      await sendEmailVerificationRequest()
      await confirmEmailVerificationRequest(service.control.mails({ email }).at(-1)?.code ?? '')
      settings.verified()
      await vi.waitFor(() => expect(settings.state.get().busy).toBe(false))
    },
  }
}

test('what was refused for the address is made up for once that is verified', async () => {
  const settings = await openSettings('ann@kavro.test')
  await settings.run(turnOn(EMAIL), 'personal')
  await settings.run(turnOn(EMAIL), 'personal')
  expect(settings.state.get()).toMatchObject({ notice: 'email_not_verified', verifying: true })
  await settings.run(turnOn(PUSH))
  expect(settings.reports()).toEqual(['push month'])

  await settings.verify()
  expect(settings.state.get()).toMatchObject({ notice: null, verifying: false })
  expect(settings.reports()).toEqual(['push month', 'email month'])
})

test('one change at a time; a failed one can be tried again', async () => {
  const settings = await openSettings('bob@kavro.test')
  service.control.fault({ path: LIST, status: 500 })
  const first = settings.run(turnOn(PUSH))
  await Promise.all([first, settings.run(keepPeriod(PUSH, 'week'))])
  expect(settings.state.get().notice).toBe('failed')
  settings.state.get().retry?.()
  await vi.waitFor(() => expect(settings.state.get().busy).toBe(false))
  expect(settings.state.get()).toMatchObject({ notice: null, retry: null })
  expect(settings.reports()).toEqual(['push month'])
})

test('the list is read anew when another device was faster, and the reason stays', async () => {
  const settings = await openSettings('eve@kavro.test')
  const other = createReportSettings(true)
  await other.reload()
  await other.run(turnOn(PUSH))
  await settings.run(turnOn(PUSH))
  expect(settings.state.get().notice).toBe('refreshed_exists')
  expect(settings.reports()).toEqual(['push month'])

  await other.run(turnOff(PUSH))
  await settings.readPushReports()
  expect(settings.state.get().load).toMatchObject({ data: { pushReports: false } })
})

const subscription = (spaceId: string | null, period: 'week' | 'month', detailed = false) => ({
  id: '',
  spaceId,
  channel: 'email' as const,
  period,
  detailed,
  timeZone: null,
  lastPeriodKey: '2026-01',
  createdAt: '',
  updatedAt: '',
})

test('a row with both periods shows neither; one that no row shows is found', () => {
  const both = [subscription('left', 'week'), subscription('left', 'month', true)]
  const subscriptions = [subscription(null, 'week', true), ...both]
  expect(channelRow(subscriptions, EMAIL)).toMatchObject({ period: 'week', detailed: true })
  expect(channelRow(both, { ...EMAIL, spaceId: 'left' })).toMatchObject({
    on: true,
    period: null,
    bothPeriods: true,
    detailed: false,
  })
  expect(hiddenDuplicates(subscriptions, [EMAIL, PUSH])).toMatchObject([{ spaceId: 'left' }])
  expect(hiddenDuplicates(both, [{ ...EMAIL, spaceId: 'left' }])).toEqual([])
})
