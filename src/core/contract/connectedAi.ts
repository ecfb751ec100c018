import { z } from 'zod'
import { filledTextSchema, uuidSchema } from './basicFields'
import {
  MCP_CONSENT_REQUEST_MAX_LENGTH,
  MCP_GRANT_KINDS,
  MCP_KEY_NAME_MAX_LENGTH,
  MCP_REVOKE_REASONS,
  MCP_TOKEN_KINDS,
} from './mcp'
import { sessionRevokeProofSchema } from './proofs'

export const mcpGrantKindSchema = z.enum(MCP_GRANT_KINDS)
export const mcpTokenKindSchema = z.enum(MCP_TOKEN_KINDS)
export const mcpRevokeReasonSchema = z.enum(MCP_REVOKE_REASONS)

/** The opaque text that stands for a client's request for access. */
export const oauthConsentRequestSchema = z.string().min(1).max(MCP_CONSENT_REQUEST_MAX_LENGTH)

/** Who asks for access, as the consent page shows it. */
export const oauthConsentViewSchema = z.strictObject({
  clientName: z.string(),
  clientHost: filledTextSchema,
  redirectHost: filledTextSchema,
  verified: z.boolean(),
  /** Whether the answer goes to a program on the user's own machine. */
  loopback: z.boolean(),
})
export type OauthConsentView = z.infer<typeof oauthConsentViewSchema>

/** The user's answer to a client's request for access. */
export const oauthConsentDecisionSchema = z.strictObject({
  request: oauthConsentRequestSchema,
  approve: z.boolean(),
  write: z.boolean(),
  proof: sessionRevokeProofSchema.optional(),
})

/** Where the browser goes after the answer. */
export const oauthConsentDecisionResponseSchema = z.strictObject({ redirectTo: filledTextSchema })

export const createMcpKeySchema = z.strictObject({
  name: z.string().trim().min(1).max(MCP_KEY_NAME_MAX_LENGTH),
  write: z.boolean(),
  proof: sessionRevokeProofSchema.optional(),
})

export const createMcpKeyResponseSchema = z.strictObject({
  id: uuidSchema,
  /** Seen only in this answer: the service keeps no readable copy. */
  key: filledTextSchema,
  hint: filledTextSchema,
})

/** The id in the path of a grant. */
export const mcpGrantIdParamSchema = uuidSchema

/** One AI client or personal key with access to the account. */
export const mcpGrantViewSchema = z.strictObject({
  id: uuidSchema,
  kind: mcpGrantKindSchema,
  name: z.string(),
  clientHost: filledTextSchema.nullable(),
  verified: z.boolean(),
  keyHint: filledTextSchema.nullable(),
  canWrite: z.boolean(),
  createdAt: filledTextSchema,
  lastUsedAt: filledTextSchema.nullable(),
})
export type McpGrantView = z.infer<typeof mcpGrantViewSchema>

export const mcpGrantListResponseSchema = z.strictObject({ grants: z.array(mcpGrantViewSchema) })
