import { randomUUID } from 'node:crypto'
import {
  DEFAULT_DATE_FORMAT,
  DEFAULT_TIME_FORMAT,
  DEFAULT_WEEK_START,
  type Locale,
  PUSH_DEFAULT_PREFERENCES,
  type PushPreferences,
  type SignInMethodsResponse,
  type SyncedTable,
} from '@/core'
import { freshTimestamps, type Rows } from './rows'

export type GoogleLink = { subject: string; linkedAt: string }

export type Account = {
  readonly id: string
  readonly email: string
  readonly createdAt: string
  /** As it was typed: the people here are made up, and gone when the process ends. */
  password: string | null
  google: GoogleLink | null
  emailVerified: boolean
  pushPreferences: PushPreferences
  /** How often the personal data was erased. */
  personalEpoch: number
  deleted: boolean
}

/** What a new account needs to know. */
export type NewAccount = {
  email: string
  mainCurrency: string
  locale: Locale
  password?: string
  googleSubject?: string
}

/** Tables that only a person fills, never the app by itself. */
const HAND_FILLED: readonly SyncedTable[] = [
  'accounts',
  'transactions',
  'budget_allocations',
  'recurring_transactions',
  'quick_queries',
  'fx_rate_overrides',
]

export type Accounts = ReturnType<typeof createAccounts>

export function createAccounts(rows: Rows) {
  const all = new Set<Account>()
  const find = (matches: (account: Account) => boolean) =>
    [...all].find((account) => !account.deleted && matches(account))

  return {
    withEmail: (email: string) => find((account) => account.email === email),
    withGoogle: (subject: string) => find(({ google }) => google?.subject === subject),

    create({ email, mainCurrency, locale, password, googleSubject }: NewAccount): Account {
      const account: Account = {
        id: randomUUID(),
        email,
        createdAt: new Date().toISOString(),
        password: password ?? null,
        google: googleSubject === undefined ? null : linkTo(googleSubject),
        emailVerified: true,
        pushPreferences: PUSH_DEFAULT_PREFERENCES,
        personalEpoch: 0,
        deleted: false,
      }
      all.add(account)
      rows.put('user_settings', {
        id: account.id,
        user_id: account.id,
        main_currency: mainCurrency.toUpperCase(),
        locale,
        personal_epoch: 0,
        time_format: DEFAULT_TIME_FORMAT,
        date_format: DEFAULT_DATE_FORMAT,
        week_start: DEFAULT_WEEK_START,
        ...freshTimestamps(),
      })
      return account
    },

    /** What a device must know before it mixes its own data with the account's. */
    stateOf({ id }: Account): { hasData: boolean; mainCurrency: string | null } {
      const own = { user_id: id, space_id: null, deleted_at: null }
      const currency = rows.get('user_settings', id)?.main_currency
      return {
        hasData: HAND_FILLED.some((table) => rows.find(table, own).length > 0),
        mainCurrency: typeof currency === 'string' ? currency : null,
      }
    },
  }
}

export const linkTo = (subject: string): GoogleLink => ({
  subject,
  linkedAt: new Date().toISOString(),
})

export const userOf = ({ id, email, createdAt }: Account) => ({ id, email, createdAt })

export const signInMethodsOf = ({ password, google }: Account): SignInMethodsResponse => ({
  password: password !== null,
  google: google !== null,
  googleLinkedAt: google?.linkedAt ?? null,
})
