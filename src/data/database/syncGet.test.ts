import { afterEach, expect, test, vi } from 'vitest'
import { configureAuth, type FetchImpl } from '@/services/request/runtime'
import { createMemoryTokenStore } from '@/services/request/tokenStore'
import { getFromSyncService } from './syncGet'

afterEach(() => void vi.useRealTimers())

test.each([
  ['an answer', (whole: Promise<never>): Promise<Response> => whole],
  [
    'the rest of an answer',
    async (whole: Promise<never>) => Object.assign(new Response(), { text: () => whole }),
  ],
])('%s that never comes is given up after 15 seconds', async (_, answer) => {
  vi.useFakeTimers()
  const fetchImpl: FetchImpl = (_url, init) =>
    answer(
      new Promise((_resolve, reject) => {
        init?.signal?.addEventListener('abort', () => reject(new Error('aborted')))
      }),
    )
  configureAuth({ store: createMemoryTokenStore(), fetchImpl, baseUrl: '' })

  const asked = getFromSyncService('https://sync/x', {})
  const settled = vi.fn()
  asked.catch(settled)
  await vi.advanceTimersByTimeAsync(14_999)
  expect(settled).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  await expect(asked).rejects.toThrow('aborted')
})
