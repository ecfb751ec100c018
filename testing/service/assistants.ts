import { randomBytes, randomUUID } from 'node:crypto'
import { z } from 'zod'
import {
  API_PATHS,
  createMcpKeyResponseSchema,
  createMcpKeySchema,
  emptyBodySchema,
  MCP_KEY_LIMIT,
  MCP_KEY_PREFIX,
  MCP_LOOPBACK_HOSTS,
  MCP_MAX_LIVE_KEYS,
  MCP_PATHS,
  type McpGrantView,
  mcpGrantListResponseSchema,
  mcpKeyHint,
  OAUTH_CONSENT_REQUEST_PARAM,
  oauthConsentDecisionResponseSchema,
  oauthConsentDecisionSchema,
  oauthConsentRequestSchema,
  oauthConsentViewSchema,
} from '@/core'
import type { Account } from './accounts'
import type { Backend } from './backend'
import { DONE, ID, type Route, refuse, refuseSaying } from './endpoints'
import { checkProof } from './proofs'

/** An AI client that asks for access; its name and address are its own word. */
export type ConsentRequest = { clientName: string; clientHost: string; redirectTo: string }

export type Assistants = ReturnType<typeof createAssistants>

/** Personal keys and connected AI clients. None of them can really read anything here. */
export function createAssistants({ google, signedIn }: Backend) {
  const requests = new Map<string, ConsentRequest>()
  let grants: { account: Account; view: McpGrantView }[] = []

  const viewsOf = (account: Account): McpGrantView[] =>
    grants.filter((grant) => grant.account === account).map(({ view }) => view)

  function grant(account: Account, view: Omit<McpGrantView, 'id' | 'createdAt' | 'lastUsedAt'>) {
    const id = randomUUID()
    const createdAt = new Date().toISOString()
    grants.push({ account, view: { ...view, id, createdAt, lastUsedAt: null } })
    return id
  }

  const pending = (request: string): ConsentRequest =>
    requests.get(request) ?? refuse(400, 'expired_request')

  const routes: Route[] = [
    signedIn('GET', API_PATHS.authMcpGrants, {
      takes: emptyBodySchema,
      gives: mcpGrantListResponseSchema,
      does: (_, { account }) => ({ grants: viewsOf(account) }),
    }),
    signedIn('DELETE', MCP_PATHS.grant(ID), {
      takes: emptyBodySchema,
      gives: DONE,
      does(_, { account }, { ids: [id] }) {
        if (!viewsOf(account).some((view) => view.id === id)) refuseSaying(404, 'grant not found')
        grants = grants.filter(({ view }) => view.id !== id)
      },
    }),
    signedIn('POST', API_PATHS.authMcpKeys, {
      takes: createMcpKeySchema,
      gives: createMcpKeyResponseSchema,
      does({ name, write, proof }, { account }) {
        checkProof(google, account, proof)
        const keys = viewsOf(account).filter(({ kind }) => kind === 'key')
        if (keys.length >= MCP_MAX_LIVE_KEYS) refuse(409, MCP_KEY_LIMIT)
        const key = MCP_KEY_PREFIX + randomBytes(32).toString('base64url')
        const hint = mcpKeyHint(key)
        const owner = { clientHost: null, verified: false, keyHint: hint }
        return { id: grant(account, { kind: 'key', name, canWrite: write, ...owner }), key, hint }
      },
    }),

    signedIn('GET', API_PATHS.authOauthConsent, {
      takes: z.strictObject({ [OAUTH_CONSENT_REQUEST_PARAM]: oauthConsentRequestSchema }),
      gives: oauthConsentViewSchema,
      does({ request }) {
        const { clientName, clientHost, redirectTo } = pending(request)
        const { hostname } = new URL(redirectTo)
        const loopback = MCP_LOOPBACK_HOSTS.some((host) => host === hostname)
        return { clientName, clientHost, redirectHost: hostname, verified: !loopback, loopback }
      },
    }),
    signedIn('POST', API_PATHS.authOauthConsent, {
      takes: oauthConsentDecisionSchema,
      gives: oauthConsentDecisionResponseSchema,
      does({ request, approve, write, proof }, { account }) {
        const { clientName, clientHost, redirectTo } = pending(request)
        if (approve) {
          checkProof(google, account, proof)
          const client = { name: clientName, clientHost, verified: true, keyHint: null }
          grant(account, { kind: 'oauth', canWrite: write, ...client })
        }
        requests.delete(request)
        const target = new URL(redirectTo)
        const [name, value] = approve ? ['code', randomUUID()] : ['error', 'access_denied']
        target.searchParams.set(name, value)
        return { redirectTo: target.href }
      },
    }),
  ]

  return {
    routes,

    /** What the consent page receives as its request. */
    ask(request: ConsentRequest): string {
      const id = randomBytes(24).toString('base64url')
      requests.set(id, request)
      return id
    },
  }
}
