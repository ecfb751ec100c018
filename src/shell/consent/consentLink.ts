import {
  isMcpConsentError,
  type McpConsentError,
  OAUTH_CONSENT_REQUEST_PARAM,
  OAUTH_CONSENT_ROUTE,
  oauthConsentRequestSchema,
} from '@/core'

// An AI assistant sends its user to the consent page. What it asks for stands in the fragment.

/** What the user was sent with: a request to answer, or the word that there can't be one. */
export type AskedConsent =
  { kind: 'request'; request: string } | { kind: 'error'; error: McpConsentError }

export const consentLinkOf = (request: string): string =>
  `${OAUTH_CONSENT_ROUTE}#${new URLSearchParams({ [OAUTH_CONSENT_REQUEST_PARAM]: request })}`

/** Reads the address of a page; null when nothing is asked there. */
export function readConsentLink(path: string, fragment: string): AskedConsent | null {
  if (path.replace(/(?<=.)\/+$/, '') !== OAUTH_CONSENT_ROUTE) return null
  const params = new URLSearchParams(fragment.replace(/^#/, ''))
  const request = params.get(OAUTH_CONSENT_REQUEST_PARAM)
  if (request !== null) {
    return oauthConsentRequestSchema.safeParse(request).success
      ? { kind: 'request', request }
      : { kind: 'error', error: 'invalid_request' }
  }
  const error = params.get('error')
  if (error === null) return null
  return { kind: 'error', error: isMcpConsentError(error) ? error : 'invalid_request' }
}
