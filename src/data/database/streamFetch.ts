import type { PowerSyncFetchImplementation } from '@powersync/react-native'
import { fetch } from 'expo/fetch'

/** The service says something every 20 seconds, if only that it is still there. */
const SILENCE_MS = 60_000

/**
 * The road of the sync's stream on phones. The sync client ends a stream by cancelling the answer's
 * body. Expo then only stops listening, and on an iPhone the service would send on to nobody; so the
 * request ends with it.
 *
 * Nor does Android tell when a connection has died in the phone's sleep. A stream that has gone silent
 * is ended here, and the sync client begins another.
 */
export const streamFetch: PowerSyncFetchImplementation = {
  supportsStreams: true,

  async run({ resource, request }) {
    const ending = new AbortController()
    let silence: ReturnType<typeof setTimeout> | undefined
    const end = () => {
      clearTimeout(silence)
      ending.abort()
    }
    const listen = () => {
      clearTimeout(silence)
      silence = setTimeout(end, SILENCE_MS)
    }
    request.signal?.addEventListener('abort', end)
    listen()
    const response = await fetch(resource, { ...request, signal: ending.signal })
    response.cancelStreaming = end
    response.addListener('didReceiveResponseData', listen)
    return response
  },
}
