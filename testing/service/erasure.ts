import type { SyncedTable } from '@/core'
import type { Account } from './accounts'
import type { Rows } from './rows'
import { removeSpace } from './spaces'

/** Tables whose personal rows an erasure of personal data removes; settings and own rates stay. */
export const ERASABLE: readonly SyncedTable[] = [
  'account_groups',
  'accounts',
  'categories',
  'transactions',
  'budget_periods',
  'budget_allocations',
  'recurring_transactions',
  'quick_queries',
]

/** Removes the personal budget and raises the epoch, so that older writes no longer count. */
export function erasePersonalData(rows: Rows, account: Account): void {
  account.personalEpoch += 1
  rows.removeAll({ user_id: account.id, space_id: null }, ERASABLE)
  const settings = rows.get('user_settings', account.id)
  // Its time of change stays: the erasure must not win over an edit of the settings.
  if (settings) rows.put('user_settings', { ...settings, personal_epoch: account.personalEpoch })
}

/** Removes the account with its personal rows and its own spaces, and ends its other memberships. */
export function eraseAccount(rows: Rows, account: Account): void {
  account.deleted = true
  for (const space of rows.find('spaces', { owner_user_id: account.id })) {
    removeSpace(rows, space.id)
  }
  for (const member of rows.membershipsOf(account.id)) {
    rows.patch('space_members', member, { revoked_at: new Date().toISOString() })
  }
  rows.removeAll({ user_id: account.id, space_id: null })
}
