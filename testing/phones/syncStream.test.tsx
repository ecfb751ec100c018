import { ReadableStream } from 'node:stream/web'
import { beforeEach, expect, jest, test } from '@jest/globals'
import { requireNativeModule } from 'expo-modules-core'
import { streamFetch } from '@/data/database/streamFetch'

Object.assign(globalThis, { ReadableStream })

const { NativeRequest, NativeResponse } = requireNativeModule('ExpoFetchModule')
const cancel = jest.spyOn(NativeRequest.prototype, 'cancel')
beforeEach(() => {
  cancel.mockClear()
})

const openStream = () =>
  streamFetch.run({
    resource: 'https://sync.test/stream',
    request: { method: 'POST', signal: new AbortController().signal },
    expectStreamingResponse: true,
  })

test('the request of a sync stream ends with it, or the service would go on sending', async () => {
  const answer = await openStream()
  const reader = answer.body?.getReader()
  expect(cancel).not.toHaveBeenCalled()
  await reader?.cancel('signed out')
  expect(cancel).toHaveBeenCalledTimes(1)
})

test('a stream that has gone silent ends: Android would hold on to a connection that is dead', async () => {
  const { calls } = jest.spyOn(NativeResponse.prototype, 'addListener').mock
  jest.useFakeTimers()
  await openStream()
  const arrivals = calls.filter(([event]) => event === 'didReceiveResponseData')
  for (let minutes = 0; minutes < 5; minutes += 0.5) {
    jest.advanceTimersByTime(30_000)
    for (const [, hear] of arrivals) if (hear instanceof Function) hear(new Uint8Array())
  }
  expect(cancel).not.toHaveBeenCalled()
  jest.advanceTimersByTime(60_000)
  expect(cancel).toHaveBeenCalledTimes(1)
})
