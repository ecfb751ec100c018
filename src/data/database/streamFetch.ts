import type { PowerSyncFetchImplementation } from '@powersync/react-native'
import { fetch } from 'expo/fetch'

/**
 * The road of the sync's stream on phones. The sync client ends a stream by cancelling the answer's
 * body. Expo then only stops listening, and on an iPhone the service would send on to nobody; so the
 * request ends with it.
 */
export const streamFetch: PowerSyncFetchImplementation = {
  supportsStreams: true,

  async run({ resource, request }) {
    const ending = new AbortController()
    const end = () => ending.abort()
    request.signal?.addEventListener('abort', end)
    const response = await fetch(resource, { ...request, signal: ending.signal })
    response.cancelStreaming = end
    return response
  },
}
