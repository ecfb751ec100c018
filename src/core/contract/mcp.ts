import { uuidSchema } from './basicFields'
import { fieldOf } from './bodyFields'
import { PARTNER_SPEND_MAX_AGE_DAYS } from './push'

// Tokens and personal keys: a public prefix, then a random secret.

export const MCP_TOKEN_KINDS = ['access', 'refresh', 'key'] as const
export const MCP_ACCESS_TOKEN_PREFIX = 'kavro_acc_'
export const MCP_REFRESH_TOKEN_PREFIX = 'kavro_ref_'
export const MCP_KEY_PREFIX = 'kavro_key_'
export const MCP_TOKEN_SECRET_BYTES = 32
/** Characters of a key's secret that its hint shows. */
export const MCP_KEY_HINT_SECRET_CHARS = 4

// Lifetimes.

export const MCP_CODE_TTL_SEC = 120
export const MCP_CONSENT_REQUEST_TTL_SEC = 600
/** Longer, for a user who has to sign in before answering. */
export const MCP_CONSENT_REQUEST_SIGNED_IN_LATER_TTL_SEC = 1800
export const MCP_ACCESS_TTL_DEFAULT_SEC = 3600
export const MCP_ACCESS_TTL_MIN_SEC = 60
export const MCP_ACCESS_TTL_MAX_SEC = 3600
export const MCP_REFRESH_TTL_DAYS = 60
/** An exchanged refresh token may come again this long, for clients that missed the answer. */
export const MCP_REFRESH_REPLAY_WINDOW_SEC = 60
export const MCP_REFRESH_SUCCESSOR_MAX_ISSUES = 10

// OAuth.

export const MCP_SCOPE = 'mcp'
export const MCP_OAUTH_SCOPES_SUPPORTED = [MCP_SCOPE, 'offline_access'] as const
export const MCP_OAUTH_STATE_MAX_LENGTH = 1024
export const MCP_CODE_CHALLENGE_PATTERN = /^[A-Za-z0-9\-._~]{43,128}$/
export const MCP_CLIENT_ID_MAX_LENGTH = 2048
export const MCP_CLIENT_NAME_MAX_LENGTH = 100
export const MCP_CLIENT_REDIRECT_URIS_MAX = 20
export const MCP_CLIENT_REDIRECT_URI_MAX_LENGTH = 512
export const MCP_CONSENT_REQUEST_MAX_LENGTH = 3000
/** Hosts to which a redirect may go over plain "http:". */
export const MCP_LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '[::1]'] as const

/** Why a client's request for access can't be answered. */
export const MCP_CONSENT_ERRORS = [
  'invalid_client',
  'invalid_redirect_uri',
  'invalid_request',
  'expired_request',
  'not_allowed',
  'unavailable',
] as const
export type McpConsentError = (typeof MCP_CONSENT_ERRORS)[number]

// Grants and their limits.

export const MCP_GRANT_KINDS = ['oauth', 'key'] as const
export const MCP_REVOKE_REASONS = [
  'user',
  'others',
  'password_reset',
  'reuse',
  'code_reuse',
  'evicted',
] as const
export const MCP_MAX_LIVE_KEYS = 10
export const MCP_MAX_LIVE_OAUTH_GRANTS = 20
export const MCP_CALLS_PER_MINUTE_PER_USER = 300
export const MCP_EXPENSES_PER_MINUTE = 30
export const MCP_EXPENSES_PER_DAY = 300
export const MCP_KEY_NAME_MAX_LENGTH = 60
/** Refusal with status 403: the account may not connect assistants. */
export const MCP_NOT_ALLOWED = 'mcp_not_allowed'
/** Refusal with status 409: no further personal key is allowed. */
export const MCP_KEY_LIMIT = 'mcp_key_limit'

// Tools.

export const MCP_TOOL_NAMES = [
  'get_context',
  'list_accounts',
  'list_categories',
  'list_transactions',
  'spending_summary',
  'budget_status',
  'can_i_spend',
  'list_quick_checks',
  'add_expense',
] as const
/** The scope argument of the personal budget; a space is named by its id. */
export const MCP_PERSONAL_SCOPE = 'personal'
export const MCP_LIST_LIMIT_MAX = 200
export const MCP_PERIOD_MAX_DAYS = 366
export const MCP_EXPENSE_NOTE_MAX_LENGTH = 500
export const MCP_IDEMPOTENCY_KEY_PATTERN = /^[A-Za-z0-9_-]{8,64}$/
export const MCP_USER_TEXT_NAME_MAX = 80
export const MCP_USER_TEXT_NOTE_MAX = 200
export const MCP_USER_TEXT_TAG_MAX = 40
/** An older expense would reach the partner without a push. */
export const MCP_EXPENSE_MAX_AGE_DAYS = PARTNER_SPEND_MAX_AGE_DAYS
/** Taken off that age, so that the push is still due when it is sent. */
export const MCP_EXPENSE_AGE_MARGIN_MS = 600_000
export const MCP_RESERVE_UNDERSTATED = 'reserve_understated'

export const MCP_TOOL_ERROR_CODES = [
  'invalid_input',
  'scope_not_found',
  'account_not_found',
  'category_not_found',
  'period_too_long',
  'no_budget',
  'no_main_currency',
  'no_rate',
  'tz_required',
  'invalid_tz',
  'too_old',
  'in_future',
  'amount_precision',
  'amount_out_of_range',
  'rate_rounds_to_zero',
  'idempotency_key_conflict',
  'daily_limit',
  'rate_limited',
  'access_revoked',
  'personal_erased',
  'write_rejected',
] as const

/** The beginning of a personal key, by which its owner knows it again. */
export function mcpKeyHint(key: string): string {
  return key.slice(0, MCP_KEY_PREFIX.length + MCP_KEY_HINT_SECRET_CHARS)
}

export function isMcpConsentError(value: unknown): value is McpConsentError {
  return MCP_CONSENT_ERRORS.some((error) => error === value)
}

/** The consent error that a refusal names, or null. */
export function mcpConsentErrorFromBody(body: unknown): McpConsentError | null {
  const code = fieldOf(body, 'code')
  return isMcpConsentError(code) ? code : null
}

/** The scope argument of a tool: "personal", a space id in lower case, or null. */
export function parseMcpScope(text: string): string | null {
  if (text === MCP_PERSONAL_SCOPE) return MCP_PERSONAL_SCOPE
  return uuidSchema.safeParse(text).success ? text.toLowerCase() : null
}

/** Why an expense of this day and instant can't be added, or null when it can. */
export function mcpExpenseDateRefusal(
  day: string,
  today: string,
  nowMs: number,
  instantMs: number,
): 'in_future' | 'too_old' | null {
  if (day > today) return 'in_future'
  const oldestMs = nowMs - MCP_EXPENSE_MAX_AGE_DAYS * 86_400_000 + MCP_EXPENSE_AGE_MARGIN_MS
  return instantMs < oldestMs ? 'too_old' : null
}

/** Tells an assistant that the reserve leaves out payments without an exchange rate. */
export function mcpReserveWarning(
  paymentsWithoutRate: number,
): { code: typeof MCP_RESERVE_UNDERSTATED; message: string } | null {
  if (paymentsWithoutRate <= 0) return null
  return {
    code: MCP_RESERVE_UNDERSTATED,
    message: `${paymentsWithoutRate} recurring payment(s) have no exchange rate to the budget currency and are not reserved, so the reserve may be understated and the free amount overstated. Do not answer a plain yes; tell the person to set the rate in the Kavro app.`,
  }
}
