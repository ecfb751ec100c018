import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { databaseInstance, db } from '@/data/database'
import { bootResult, publishBootOutcome } from '@/data/owner/bootOutcome'
import { forgetOwner, localOwner } from '@/data/owner/owner'
import { restoreScopeOnBoot } from '@/data/spaces/openSpace'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { disarmRecurringTriggers } from '../recurring/triggers'
import { scheduleAccountBootstrap } from './accountBootstrap'

vi.mock('@/data/spaces/openSpace', { spy: true })

let data: TestData
let download = () => {}
const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
const info = vi.spyOn(console, 'info').mockImplementation(() => {})

beforeEach(async () => {
  warn.mockClear()
  data = await openTestData({ owner: null })
  localOwner.set(data.ownerId)
  publishBootOutcome('awaiting-account')
  const downloaded = new Promise<void>((resolve) => {
    download = resolve
  })
  vi.spyOn(databaseInstance.get(), 'waitForFirstSync').mockReturnValue(downloaded)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(async () => {
  vi.useRealTimers()
  disarmRecurringTriggers()
  await data.close()
})

const settings = () => db.selectFrom('userSettings').select('userId').execute()

test('a first download that comes late still completes the set-up', async () => {
  scheduleAccountBootstrap(data.ownerId)
  vi.advanceTimersByTime(20_000)
  expect(warn).toHaveBeenCalledWith(expect.stringContaining('отложен'))
  expect(await settings()).toEqual([])

  vi.useRealTimers()
  download()
  const ready = () => expect(bootResult.get().outcome).toBe('local')
  await vi.waitFor(ready)
  expect(await settings()).toEqual([{ userId: data.ownerId }])
  expect(await db.selectFrom('categories').select('id').execute()).toHaveLength(28)
})

test('a device that has changed hands meanwhile is left alone', async () => {
  scheduleAccountBootstrap(data.ownerId)
  forgetOwner()
  vi.useRealTimers()
  download()
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(await settings()).toEqual([])
  expect(bootResult.get().outcome).toBe('awaiting-account')
})

test('nor is a next user taken for one whose data is here, however late they come', async () => {
  info.mockImplementationOnce(() => localOwner.set('ben'))
  const lastStep = vi.mocked(restoreScopeOnBoot).mockClear()
  scheduleAccountBootstrap(data.ownerId)
  vi.useRealTimers()
  download()
  await vi.waitFor(() => expect(lastStep).toHaveResolved())
  expect(localOwner.get()).toBe('ben')
  expect(bootResult.get().outcome).toBe('awaiting-account')
})
