import type { z } from 'zod'
import {
  API_PATHS,
  createMcpKeyResponseSchema,
  MCP_PATHS,
  type McpGrantView,
  mcpGrantListResponseSchema,
  OAUTH_CONSENT_REQUEST_PARAM,
  type OauthConsentView,
  oauthConsentDecisionResponseSchema,
  oauthConsentViewSchema,
} from '@/core'
import { proofBody, type ReauthProof } from './reauthProof'
import { request } from './request'

/*
 * Calls for AI clients that the user lets into the account, by a personal key or by a consent.
 */

/** A new personal key; this answer is the only place where it can be read. */
export type CreatedMcpKey = z.output<typeof createMcpKeyResponseSchema>

export async function listMcpGrants(): Promise<McpGrantView[]> {
  const schema = mcpGrantListResponseSchema
  return (await request(API_PATHS.authMcpGrants, { method: 'GET', auth: true, schema })).grants
}

export async function revokeMcpGrantRequest(grantId: string): Promise<void> {
  await request(MCP_PATHS.grant(grantId), { method: 'DELETE', auth: true })
}

export const createMcpKeyRequest = (
  name: string,
  write: boolean,
  proof: ReauthProof,
): Promise<CreatedMcpKey> =>
  request(API_PATHS.authMcpKeys, {
    method: 'POST',
    body: { name, write, proof: proofBody(proof) },
    auth: true,
    schema: createMcpKeyResponseSchema,
  })

/** Who asks for access with this consent request. */
export function fetchOAuthConsent(requestId: string): Promise<OauthConsentView> {
  const query = new URLSearchParams({ [OAUTH_CONSENT_REQUEST_PARAM]: requestId })
  return request(`${API_PATHS.authOauthConsent}?${query}`, {
    method: 'GET',
    auth: true,
    schema: oauthConsentViewSchema,
  })
}

/** Answers a consent request; gives the address where the browser goes next. */
export async function postOAuthConsentDecision(
  requestId: string,
  approve: boolean,
  write: boolean,
  proof: ReauthProof | null,
): Promise<string> {
  const answer = await request(API_PATHS.authOauthConsent, {
    method: 'POST',
    body: {
      request: requestId,
      approve,
      write,
      ...(proof !== null && { proof: proofBody(proof) }),
    },
    auth: true,
    schema: oauthConsentDecisionResponseSchema,
  })
  return answer.redirectTo
}
