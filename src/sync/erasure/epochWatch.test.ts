import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { databaseInstance } from '@/data/database'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { markScrubbed, scrubbedEpoch } from './epoch'
import { createEpochWatch } from './epochWatch'

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(async () => {
  vi.restoreAllMocks()
  await data.close()
})

test('the traces of an erasure are removed once, but again while that fails', async () => {
  const database = databaseInstance.get()
  const purge = vi.fn(async () => ({ epoch: 2, purged: 0 }))
  const redactJournal = vi.fn(async () => 0)
  const onNextApply = vi.fn<(callback: () => void) => void>()
  const { check } = createEpochWatch({
    purge,
    redactJournal,
    onNextApply,
    loadScrubbed: scrubbedEpoch,
    saveScrubbed: markScrubbed,
    scrubDb: database,
  })
  const logged = vi.spyOn(console, 'error').mockReturnValue()

  const execute = vi.spyOn(database, 'execute').mockRejectedValueOnce(new Error('disk'))
  await check()
  expect(await scrubbedEpoch()).toBeNull()
  expect(logged).toHaveBeenCalledWith(
    '[db] затирание после очистки не выполнено',
    expect.any(Error),
  )

  await Promise.all([check(), check()])
  expect(await scrubbedEpoch()).toBe(2)
  expect(redactJournal).toHaveBeenCalledTimes(2)

  purge.mockResolvedValueOnce({ epoch: 2, purged: 1 })
  await check()
  execute.mockClear()
  onNextApply.mock.calls[0]?.[0]()
  await vi.waitFor(() => expect(execute).toHaveBeenCalledWith('PRAGMA wal_checkpoint(TRUNCATE)'))

  purge.mockRejectedValueOnce(new Error('locked'))
  await expect(check()).resolves.toBeUndefined()
})
