import { type AuthRuntime, configureAuth, type FetchImpl } from '../request/runtime'
import { createMemoryTokenStore } from '../request/tokenStore'

/** One request as the service would see it. */
export type Call = {
  method: string
  path: string
  headers: Headers
  body: unknown
  credentials: RequestCredentials | undefined
  signal: AbortSignal | null | undefined
}

type Answer = Response | Promise<Response>

const BASE_URL = 'http://service.test'

/** An answer of the service. */
export const answer = (status: number, body?: unknown, headers?: HeadersInit): Response =>
  new Response(body === undefined ? null : JSON.stringify(body), { status, headers })

/** Stands in for the network below the client: keeps every request and answers it by `respond`. */
function fakeService(respond: (call: Call) => Answer) {
  const calls: Call[] = []
  const service = {
    calls,
    respond,
    /** The requests on one path. */
    to: (path: string) => calls.filter((call) => call.path === path),
  }
  const fetchImpl: FetchImpl = async (url, init = {}) => {
    const call: Call = {
      method: init.method ?? 'GET',
      path: url.slice(BASE_URL.length),
      headers: new Headers(init.headers),
      body: typeof init.body === 'string' ? JSON.parse(init.body) : undefined,
      credentials: init.credentials,
      signal: init.signal,
    }
    calls.push(call)
    return service.respond(call)
  }
  return Object.assign(service, { fetchImpl })
}

/** Points the client at a fake service, with its session in memory unless told otherwise. */
export function installFakeService(
  respond: (call: Call) => Answer,
  runtime: Partial<AuthRuntime> = {},
): ReturnType<typeof fakeService> {
  const service = fakeService(respond)
  configureAuth({
    store: createMemoryTokenStore(),
    fetchImpl: service.fetchImpl,
    baseUrl: BASE_URL,
    transport: 'native',
    ...runtime,
  })
  return service
}
