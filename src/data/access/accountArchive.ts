import { db } from '../database'
import { accountBalance } from '../money/balances'
import { accountRows } from './accountDeletion'
import { requireVisibleRow, updateRow } from './rules'

/** What stays in force when an account leaves the lists. */
export type AccountArchivePlan = { balanceNonZero: boolean; recurringCount: number }

export async function planAccountArchive(id: string): Promise<AccountArchivePlan> {
  const { account, intact, templates } = await accountRows(db, id)
  return {
    balanceNonZero: accountBalance(account, intact) !== 0,
    recurringCount: templates.length,
  }
}

export const archiveAccount = (id: string): Promise<void> => setArchived(id, true)
export const unarchiveAccount = (id: string): Promise<void> => setArchived(id, false)

const setArchived = (id: string, archived: boolean): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const account = await requireVisibleRow(tx, 'accounts', id)
    if (account.archived !== archived) await updateRow(tx, 'accounts', account, { archived })
  })
