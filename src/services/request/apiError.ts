import {
  type ApiErrorCode,
  apiErrorCode,
  apiErrorMessages,
  CLIENT_INFO_HEADER,
  fieldOf,
  formatClientInfo,
} from '@/core'
import { appVersion, osVersion, platformName } from '@/platform/device'
import type { RawResponse } from './rawFetch'

/** The one error of every service call. */
export class ApiError extends Error {
  override readonly name = 'ApiError'

  constructor(
    readonly code: ApiErrorCode | 'session_changed',
    /** The HTTP status; 0 when no answer arrived. */
    readonly status: number,
    readonly messages: readonly string[] = [],
    readonly retryAfterSec: number | null = null,
    /** Tries that an e-mailed code has left. */
    readonly attemptsLeft: number | null = null,
    /** The refusal's own word, also one that this client doesn't know. */
    readonly bodyCode: string | null = null,
  ) {
    super(`${code} (${status})${messages.length > 0 ? `: ${messages.join('; ')}` : ''}`)
  }
}

/** The work belongs to a session that has been replaced or ended since. */
export const sessionChangedError = (): ApiError =>
  new ApiError('session_changed', 0, ['session changed'])

/** A refusal told by its status and path alone, for calls whose body's code doesn't count. */
export const refusalByStatus = (
  path: string,
  { status, body }: RawResponse,
  retryAfterSec: number | null = null,
): ApiError =>
  new ApiError(apiErrorCode(status, path), status, apiErrorMessages(body), retryAfterSec)

/** The refusal's word as the service sent it. */
export function bodyCodeOf(body: unknown): string | null {
  const code = fieldOf(body, 'code')
  return typeof code === 'string' ? code : null
}

/** Tells the service which kind of client a session belongs to. */
export const nativeClientHeaders = (): Record<string, string> => ({
  [CLIENT_INFO_HEADER]: formatClientInfo({
    platform: platformName,
    osVersion,
    appVersion,
    deviceModel: null,
  }),
})
