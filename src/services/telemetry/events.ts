import { FREQUENT_CURRENCIES } from '@/core'
import { SCREEN_PATHS } from '@/platform/screens'

/*
 * The whole vocabulary of usage statistics. An event may carry only the properties listed here,
 * and each only the values listed here: whatever isn't foreseen never leaves the device.
 */

/** Counts are told only roughly. */
const BUCKETS = ['0', '1', '2-5', '6-20', '21+'] as const

/** What a property may hold: any boolean, a bucket, or one of the listed texts. */
type PropValues = 'bool' | 'bucket' | readonly string[]

const SCOPES = ['personal', 'space']
const KINDS = ['expense', 'income', 'transfer']
const CURRENCIES = [...FREQUENT_CURRENCIES, 'other']

export const EVENT_CATALOG = {
  consent_granted: {},
  app_opened: { cold: 'bool' },
  auth_signed_up: {},
  auth_signed_in: {},
  auth_sign_in_failed: { reason: ['invalid_credentials', 'rate_limited', 'network', 'server'] },
  auth_signed_out: {},
  auth_password_reset_requested: {},
  auth_password_reset_completed: {},
  auth_email_verified: {},
  onboarding_currency_chosen: { currency: CURRENCIES },
  account_created: { type: ['cash', 'card', 'bank'], is_first: 'bool', scope: SCOPES },
  budget_limit_set: { is_first: 'bool', scope: SCOPES },
  transaction_created: {
    kind: KINDS,
    is_first_expense: 'bool',
    foreign_currency: 'bool',
    entry: ['quick', 'form'],
    scope: SCOPES,
  },
  transaction_edited: { kind: KINDS, scope: SCOPES },
  transaction_deleted: { kind: KINDS, scope: SCOPES },
  space_created: {},
  space_invite_created: {},
  space_joined: { result: ['ok', 'invalid_code', 'expired', 'already_member', 'network'] },
  space_contribution_created: { foreign_currency: 'bool' },
  recurring_created: {
    frequency: ['daily', 'weekly', 'monthly', 'yearly', 'other'],
    kind: KINDS,
  },
  recurring_posted: { count: 'bucket' },
  recurring_paused: {},
  recurring_deleted: {},
  main_currency_changed: { from: CURRENCIES, to: CURRENCIES },
  account_archived: { with_transactions: 'bool', transactions: 'bucket' },
  account_deleted: { with_transactions: 'bool', transactions: 'bucket' },
  user_account_deleted: {},
  sync_problem: {
    kind: [
      'offline_long',
      'stalled',
      'first_sync_stalled',
      'contract_mismatch',
      'clock_skew',
      'rejection',
    ],
  },
  screen_viewed: { screen: [...SCREEN_PATHS, 'other'] },
} satisfies Record<string, Record<string, PropValues>>

export type EventName = keyof typeof EVENT_CATALOG
export type EventProps = Record<string, unknown>

/** What every event may carry besides its own properties. */
const COMMON_PROPS = {
  platform: ['android', 'ios', 'web'],
  app_version: Array.from({ length: 99 }, (_, index) => String(index + 1)),
  locale: ['ru', 'en'],
} satisfies Record<string, PropValues>

/** Texts that look like an identifier, an address, a number or a token never pass. */
const FORBIDDEN_PATTERNS = {
  uuid: /[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}/i,
  email: /[^\s@]+@[^\s@]+\.[^\s@]+/,
  digits: /\d{3,}/,
  jwt: /eyJ[A-Za-z0-9_-]{5,}/,
  base64: /[A-Za-z0-9+/_-]{21,}={0,2}/,
}

export const forbidden = (text: string): boolean =>
  Object.values(FORBIDDEN_PATTERNS).some((pattern) => pattern.test(text))

export const isEventName = (value: unknown): value is EventName =>
  typeof value === 'string' && Object.hasOwn(EVENT_CATALOG, value)

/** The rough size of a count. */
export function toBucket(count: number): (typeof BUCKETS)[number] {
  if (!Number.isFinite(count) || count <= 0) return '0'
  if (count === 1) return '1'
  if (count <= 5) return '2-5'
  return count <= 20 ? '6-20' : '21+'
}

let dropped = 0

/** How many unknown events and properties were refused in this run. */
export const droppedCount = (): number => dropped

/** The properties that may be sent with an event; null for an event outside the catalog. */
export function sanitizeProps(event: string, props: unknown): EventProps | null {
  if (!isEventName(event)) {
    dropped++
    return null
  }
  const allowed: Record<string, PropValues> = { ...EVENT_CATALOG[event], ...COMMON_PROPS }
  const given = Object.entries(typeof props === 'object' && props ? props : {})
  const kept = given.filter(([name, value]) => {
    const values = Object.hasOwn(allowed, name) ? allowed[name] : undefined
    return values !== undefined && passes(value, values)
  })
  dropped += given.length - kept.length
  return Object.fromEntries(kept)
}

function passes(value: unknown, values: PropValues): boolean {
  if (values === 'bool') return typeof value === 'boolean'
  if (typeof value !== 'string') return false
  if (values === 'bucket') return BUCKETS.some((bucket) => bucket === value)
  return values.includes(value) && !forbidden(value)
}
