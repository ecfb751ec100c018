import { ReadableStream } from 'node:stream/web'
import { expect, jest, test } from '@jest/globals'
import { requireNativeModule } from 'expo-modules-core'
import { streamFetch } from '@/data/database/streamFetch'

Object.assign(globalThis, { ReadableStream })

test('the request of a sync stream ends with it, or the service would go on sending', async () => {
  const { NativeRequest } = requireNativeModule('ExpoFetchModule')
  const cancel = jest.spyOn(NativeRequest.prototype, 'cancel')
  const answer = await streamFetch.run({
    resource: 'https://sync.test/stream',
    request: { method: 'POST', signal: new AbortController().signal },
    expectStreamingResponse: true,
  })
  const reader = answer.body?.getReader()
  expect(cancel).not.toHaveBeenCalled()
  await reader?.cancel('signed out')
  expect(cancel).toHaveBeenCalledTimes(1)
})
