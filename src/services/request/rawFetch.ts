import { NET_QUERY_DEADLINE_MS } from '@/platform/deadlines'
import { readJson } from '@/platform/readJson'
import { noteServerDate } from './clockSkew'
import { authRuntime } from './runtime'

export type RawRequest = {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /** Sent as JSON. */
  body?: unknown
  token?: string | null
  /** They win over the headers set here. */
  headers?: Record<string, string>
  credentials?: RequestCredentials
  timeoutMs?: number
}

/** One answer of the service; status 0 means that none arrived. */
export type RawResponse = {
  status: number
  ok: boolean
  /** Parsed JSON, the text itself when it is none, null when empty. */
  body: unknown
}

const NO_ANSWER: RawResponse = { status: 0, ok: false, body: null }

/** One exchange with the service. It never fails: what goes wrong on the way is status 0. */
export async function rawFetch(path: string, options: RawRequest): Promise<RawResponse> {
  const { fetchImpl, baseUrl } = authRuntime()
  if (baseUrl === '') return NO_ANSWER

  const deadline = new AbortController()
  const timer = setTimeout(() => deadline.abort(), options.timeoutMs ?? NET_QUERY_DEADLINE_MS)
  try {
    const sentMs = Date.now()
    const response = await fetchImpl(baseUrl + path, {
      method: options.method,
      headers: headersOf(options),
      signal: deadline.signal,
      ...(options.body !== undefined && { body: JSON.stringify(options.body) }),
      ...(options.credentials && { credentials: options.credentials }),
    })
    noteServerDate(response.headers.get('date'), sentMs, Date.now())
    const { status, ok } = response
    const body = await wholeBody(response, deadline.signal)
    // A refusal says enough by its status.
    if (body === undefined && ok) return NO_ANSWER
    return { status, ok, body: body ?? null }
  } catch {
    return NO_ANSWER
  } finally {
    clearTimeout(timer)
  }
}

function headersOf({ body, token, headers = {} }: RawRequest): Headers {
  const all = new Headers({ Accept: 'application/json' })
  if (body !== undefined) all.set('Content-Type', 'application/json')
  if (token) all.set('Authorization', `Bearer ${token}`)
  for (const [name, value] of Object.entries(headers)) all.set(name, value)
  return all
}

/** What a body says; undefined when it didn't arrive whole. */
async function wholeBody(response: Response, deadline: AbortSignal): Promise<unknown> {
  const text = await response.text().catch(() => undefined)
  // Android hands on half a body as a whole one when the connection or the deadline cuts it.
  if (text === undefined || deadline.aborted) return undefined
  const json = readJson(text)
  if (json !== undefined) return json
  return promisesJson(response) ? undefined : text || null
}

/** Whether the headers say that JSON follows, rather than nothing or a page. */
const promisesJson = ({ status, headers }: Response): boolean =>
  /\bjson\b/i.test(headers.get('content-type') ?? '') &&
  headers.get('content-length') !== '0' &&
  status !== 204
