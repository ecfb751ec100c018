import {
  isMcpConsentError,
  MCP_KEY_LIMIT,
  MCP_NOT_ALLOWED,
  type McpConsentError,
  type McpGrantView,
  type OauthConsentView,
} from '@/core'
import { ApiError } from '../request/apiError'
import {
  act,
  done,
  load,
  type ProofRefusal,
  proofRefusalOf,
  type RemoteActionResult,
  type RemoteLoadResult,
} from '../request/results'
import {
  type CreatedMcpKey,
  createMcpKeyRequest,
  fetchOAuthConsent,
  listMcpGrants,
  postOAuthConsentDecision,
  revokeMcpGrantRequest,
} from './connectedAiApi'
import type { ReauthProof } from './reauthProof'

/** Why no key was created. */
export type KeyRefusal =
  { status: 'not-allowed' | 'key-limit' | 'unavailable' | 'offline' | 'failed' } | ProofRefusal

/** The request for access can't be answered. */
export type ConsentRefusal = { status: 'refused'; reason: McpConsentError }

export const loadMcpGrants = (): Promise<RemoteLoadResult<McpGrantView[]>> =>
  load('[mcp] список доступов не получен', listMcpGrants)

export const revokeMcpGrant = (grantId: string): Promise<RemoteActionResult<never>> =>
  act('[mcp] доступ не отозван', () => done(revokeMcpGrantRequest(grantId)))

export const createMcpKey = (
  name: string,
  write: boolean,
  proof: ReauthProof,
): Promise<{ status: 'done'; key: CreatedMcpKey } | KeyRefusal> =>
  act(
    '[mcp] ключ не создан',
    async () => ({
      status: 'done' as const,
      key: await createMcpKeyRequest(name, write, proof),
    }),
    keyRefusalOf,
  )

export const loadOAuthConsent = (
  requestId: string,
): Promise<RemoteLoadResult<OauthConsentView> | ConsentRefusal> =>
  load('[mcp] запрос согласия не получен', () => fetchOAuthConsent(requestId), refusedConsent)

/** Sends the user's answer; a refusal of the request needs no proof and grants nothing. */
export const decideOAuthConsent = (
  requestId: string,
  approve: boolean,
  write: boolean,
  proof: ReauthProof | null,
): Promise<
  RemoteActionResult<ProofRefusal | ConsentRefusal, { status: 'redirect'; redirectTo: string }>
> =>
  act(
    '[mcp] решение согласия не принято',
    async () => ({
      status: 'redirect' as const,
      redirectTo: await postOAuthConsentDecision(
        requestId,
        approve,
        approve && write,
        approve ? proof : null,
      ),
    }),
    (error) => proofRefusalOf(error) ?? refusedConsent(error),
  )

/** Reads a failure as a word about the consent request; null when it is something else. */
export function consentRefusalOf(error: unknown): McpConsentError | null {
  if (!(error instanceof ApiError)) return null
  if (isMcpConsentError(error.bodyCode)) return error.bodyCode
  if (error.status === 404) return 'unavailable'
  return error.status === 400 ? 'invalid_request' : null
}

function refusedConsent(error: ApiError): ConsentRefusal | null {
  const reason = consentRefusalOf(error)
  return reason && { status: 'refused', reason }
}

function keyRefusalOf(error: ApiError): KeyRefusal | null {
  const { status, bodyCode } = error
  if (status === 403 && bodyCode === MCP_NOT_ALLOWED) return { status: 'not-allowed' }
  if (status === 409 && bodyCode === MCP_KEY_LIMIT) return { status: 'key-limit' }
  return proofRefusalOf(error) ?? (status === 404 ? { status: 'unavailable' } : null)
}
