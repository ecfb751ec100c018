import { afterEach, expect, test, vi } from 'vitest'
import { configureAuth, type FetchImpl } from '@/services/request/runtime'
import { createMemoryTokenStore } from '@/services/request/tokenStore'
import { fetchWriteCheckpoint } from './writeCheckpoint'

afterEach(() => void vi.useRealTimers())

const PATH = '/write-checkpoint2.json?client_id=1'

function ask(fetchImpl: FetchImpl) {
  configureAuth({ store: createMemoryTokenStore(), fetchImpl, baseUrl: '' })
  let token = 1
  const remote = {
    get: vi.fn(),
    buildRequest: async (path: string) => ({
      url: `https://sync${path}`,
      headers: { token: `${token}` },
    }),
    invalidateCredentials: vi.fn(() => {
      token += 1
    }),
  }
  return { remote, answer: fetchWriteCheckpoint(remote, PATH) }
}

test('a token that has expired is renewed without a word', async () => {
  const { answer } = ask(async (_url, init) =>
    new Headers(init?.headers).get('token') === '2'
      ? new Response('{"data":{"write_checkpoint":"7"}}')
      : new Response('', { status: 401 }),
  )
  expect(await answer).toEqual({ data: { write_checkpoint: '7' } })
})

test.each([
  [401, '', 'HTTP 401', 2],
  [503, '', 'HTTP 503', 0],
  [200, '{"data":{}}', 'в ответе нет data.write_checkpoint', 0],
])(
  'an answer %i "%s" fails, and makes the client forget its credentials %4$i times',
  async (status, body, message, times) => {
    const { remote, answer } = ask(async () => new Response(body, { status }))
    await expect(answer).rejects.toThrow(message)
    expect(remote.invalidateCredentials).toHaveBeenCalledTimes(times)
  },
)

test.each([
  ['an answer', (whole: Promise<never>): Promise<Response> => whole],
  [
    'the rest of an answer',
    async (whole: Promise<never>) => Object.assign(new Response(), { text: () => whole }),
  ],
])('%s that never comes is given up after 15 seconds', async (_, answer) => {
  vi.useFakeTimers()
  const { answer: asked } = ask((_url, init) =>
    answer(
      new Promise((_resolve, reject) => {
        init?.signal?.addEventListener('abort', () => reject(new Error('aborted')))
      }),
    ),
  )
  const settled = vi.fn()
  asked.catch(settled)
  await vi.advanceTimersByTimeAsync(14_999)
  expect(settled).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  await expect(asked).rejects.toThrow('aborted')
})
