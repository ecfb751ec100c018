import {
  apiErrorCodeFromBody,
  apiErrorMessages,
  CLIENT_OUTDATED,
  emailCodeAttemptsLeft,
  isAccountDeletedBody,
  isWebProtocolGatedPath,
  rateLimitRetryAfterSec,
  WEB_CLIENT_PROTOCOL,
  WEB_PROTOCOL_HEADER,
} from '@/core'
import { platformName } from '@/platform/device'
import { ApiError, bodyCodeOf, sessionChangedError } from '../request/apiError'
import { markClientOutdated } from '../request/clientOutdated'
import { type RawRequest, type RawResponse, rawFetch } from '../request/rawFetch'
import {
  cameLate,
  endDeletedAccount,
  endExpiredSession,
  ensureFreshAccessToken,
} from '../session/refresh'
import { currentSession, sessionGeneration } from '../session/session'

type RequestOptions = Pick<RawRequest, 'method' | 'body' | 'headers'> & {
  /** Speaks for the signed-in user; an anonymous call never touches the session. */
  auth: boolean
}

/** Anything that checks and converts an answer, or throws. */
type AnswerSchema<T> = { parse(body: unknown): T }

/** One call of the service; fails with `ApiError`, or with the schema's error for a strange answer. */
export function request<T>(
  path: string,
  options: RequestOptions & { schema: AnswerSchema<T> },
): Promise<T>
export function request(path: string, options: RequestOptions): Promise<unknown>
export async function request<T>(
  path: string,
  { schema, ...options }: RequestOptions & { schema?: AnswerSchema<T> },
): Promise<unknown> {
  const response = await (options.auth ? sendSignedIn : send)(path, options)
  if (!response.ok) throw refusal(path, response)
  return schema ? schema.parse(response.body) : response.body
}

const send = (
  path: string,
  { method, body, headers }: RequestOptions,
  token: string | null = null,
): Promise<RawResponse> =>
  rawFetch(path, { method, body, token, headers: withWebProtocol(path, headers) })

/** Adds the web client's protocol number where the service asks a browser for it. */
function withWebProtocol(
  path: string,
  headers: Record<string, string> = {},
): Record<string, string> {
  if (platformName !== 'web' || !isWebProtocolGatedPath(path)) return headers
  return { ...headers, [WEB_PROTOCOL_HEADER]: String(WEB_CLIENT_PROTOCOL) }
}

/** What the service would answer to a token that counts as expired. */
const REFUSED: RawResponse = { status: 401, ok: false, body: null }

/** Sends with the access token, and once more with a fresh one when it has expired. */
async function sendSignedIn(path: string, options: RequestOptions): Promise<RawResponse> {
  const generation = sessionGeneration()
  let token = currentSession.get()?.accessToken ?? null

  for (let renewals = 0; ; renewals++) {
    const response = token === '' ? REFUSED : await send(path, options, token)
    if (response.status !== 401) return response
    await judgeUnauthorized(response, generation)
    if (!currentSession.get()) return response
    if (renewals > (cameLate(token) ? 1 : 0)) return endExpiredSession(response.body)

    token = await ensureFreshAccessToken(token, generation)
    if (sessionGeneration() !== generation) throw sessionChangedError()
  }
}

/** A 401 counts only for the session it was asked under; it may tell of a deleted account. */
async function judgeUnauthorized({ body }: RawResponse, generation: number): Promise<void> {
  if (sessionGeneration() !== generation) throw sessionChangedError()
  if (isAccountDeletedBody(body)) await endDeletedAccount(body, generation)
}

function refusal(path: string, { status, body }: RawResponse): ApiError {
  const code = apiErrorCodeFromBody(status, path, body)
  if (code === CLIENT_OUTDATED) markClientOutdated()
  return new ApiError(
    code,
    status,
    apiErrorMessages(body),
    rateLimitRetryAfterSec(body),
    emailCodeAttemptsLeft(body),
    bodyCodeOf(body),
  )
}
