/** Every endpoint of the service, relative to the API base URL. */
export const API_PATHS = {
  register: '/auth/register',
  registerConfirm: '/auth/register/confirm',
  registerResend: '/auth/register/resend',
  login: '/auth/login',
  refresh: '/auth/refresh',
  logout: '/auth/logout',
  powerSyncToken: '/auth/powersync-token',
  jwks: '/.well-known/jwks.json',
  crud: '/crud',
  spaces: '/spaces',
  acceptInvite: '/invites/accept',
  passwordResetRequest: '/auth/password-reset/request',
  passwordResetConfirm: '/auth/password-reset/confirm',
  sessions: '/auth/sessions',
  sessionsRevokeOthers: '/auth/sessions/revoke-others',
  webLogin: '/auth/web/login',
  webRegister: '/auth/web/register',
  webRegisterConfirm: '/auth/web/register/confirm',
  webRefresh: '/auth/web/refresh',
  webLogout: '/auth/web/logout',
  account: '/account',
  accountPersonalData: '/account/personal-data',
  fxRates: '/fx/rates',
  accountPersonalEpoch: '/account/personal-epoch',
  pushDevice: '/push/device',
  pushPreferences: '/push/preferences',
  googleNonce: '/auth/google/nonce',
  googleReauthNonce: '/auth/google/reauth-nonce',
  signInMethods: '/auth/sign-in-methods',
  google: '/auth/google',
  googleLink: '/auth/google/link',
  webGoogle: '/auth/web/google',
  webGoogleLink: '/auth/web/google/link',
  googleConfirm: '/auth/google/confirm',
  webGoogleConfirm: '/auth/web/google/confirm',
  googleUnlink: '/auth/google/unlink',
  googleSignup: '/auth/google/signup',
  webGoogleSignup: '/auth/web/google/signup',
  googleConnect: '/auth/google/connect',
  googleStatus: '/auth/google/status',
  reportSubscriptions: '/reports/subscriptions',
  reportUnsubscribe: '/reports/unsubscribe',
  emailVerificationSend: '/account/email-verification/send',
  emailVerificationConfirm: '/account/email-verification/confirm',
  mcp: '/mcp',
  oauthAuthorize: '/oauth/authorize',
  oauthToken: '/oauth/token',
  wellKnownPrm: '/.well-known/oauth-protected-resource/mcp',
  wellKnownPrmRoot: '/.well-known/oauth-protected-resource',
  wellKnownAs: '/.well-known/oauth-authorization-server',
  authOauthConsent: '/auth/oauth/consent',
  authMcpGrants: '/auth/mcp/grants',
  authMcpKeys: '/auth/mcp/keys',
} as const

/** Paths of one shared space; ids are UUIDs, so they need no encoding. */
export const SPACE_PATHS = {
  space: (spaceId: string) => `/spaces/${spaceId}`,
  invites: (spaceId: string) => `/spaces/${spaceId}/invites`,
  member: (spaceId: string, userId: string) => `/spaces/${spaceId}/members/${userId}`,
  leave: (spaceId: string) => `/spaces/${spaceId}/leave`,
  contribution: (spaceId: string) => `/spaces/${spaceId}/contribution`,
} as const

/** Path of one sign-in session. */
export const SESSION_PATHS = {
  session: (sessionId: string) => `/auth/sessions/${sessionId}`,
} as const

/** Path of one report subscription. */
export const REPORT_PATHS = {
  subscription: (subscriptionId: string) => `/reports/subscriptions/${subscriptionId}`,
} as const

/** Path of one connected-AI grant. */
export const MCP_PATHS = {
  grant: (grantId: string) => `/auth/mcp/grants/${grantId}`,
} as const

/** Web page that a password-reset e-mail opens. */
export const RESET_PASSWORD_ROUTE = '/reset-password'
/** Link parameter with the reset token. */
export const RESET_LINK_TOKEN_PARAM = 't'
/** Screen of the account's sign-in methods. */
export const SIGN_IN_METHODS_ROUTE = '/sign-in-methods'
/** Report screen, which the service links to. */
export const REPORT_ROUTE = '/report'
/** Web page that the unsubscribe link of a report e-mail opens. */
export const REPORT_UNSUBSCRIBE_ROUTE = '/report-unsubscribe'
/** Link parameter with the unsubscribe token. */
export const REPORT_UNSUBSCRIBE_TOKEN_PARAM = 'token'
/** Page where the user answers an AI client's request for access. */
export const OAUTH_CONSENT_ROUTE = '/oauth/consent'
/** Parameter with the opaque consent request. */
export const OAUTH_CONSENT_REQUEST_PARAM = 'request'
/** Screen of personal keys and connected AI clients. */
export const CONNECTED_AI_ROUTE = '/connected-ai'

/** Form of an unsubscribe token: 32 bytes as unpadded base64url. */
export const REPORT_UNSUBSCRIBE_TOKEN_FORMAT = /^[A-Za-z0-9_-]{43}$/

/** Whether a value has the form of an unsubscribe token. */
export function isReportUnsubscribeToken(value: unknown): value is string {
  return typeof value === 'string' && REPORT_UNSUBSCRIBE_TOKEN_FORMAT.test(value)
}
