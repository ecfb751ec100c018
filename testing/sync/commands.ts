import { WRITABLE_TABLES } from '@/core'
import { deleteAccount, planAccountDeletion } from '@/data/access/accountDeletion'
import { createAccount, getAccount, listAccountGroups, updateAccount } from '@/data/access/accounts'
import {
  createBudgetAllocation,
  findOrCreateCurrentMonthlyPeriod,
  updateBudgetPeriod,
} from '@/data/access/budget'
import {
  createRecurringTransaction,
  softDeleteRecurringTransaction,
  updateRecurringTransaction,
} from '@/data/access/recurring'
import { updateUserSettings } from '@/data/access/settings'
import {
  createTransaction,
  softDeleteTransaction,
  transactionsQuery,
  updateTransaction,
} from '@/data/access/transactions'
import { saveContributionAgreement } from '@/data/contributions/agreementSave'
import {
  confirmRecurringContribution,
  createContribution,
  deleteContribution,
  setContributionAmount,
} from '@/data/contributions/pairs'
import { db, powerSync } from '@/data/database'
import { bootResult } from '@/data/owner/bootOutcome'
import { localOwner } from '@/data/owner/owner'
import { runRecurringCatchUpOnce } from '@/data/recurring/runner'
import { chooseScope } from '@/data/spaces/openSpace'
import {
  acceptInvite,
  createInvite,
  createSpace,
  isAuthenticated,
  leaveSpace,
  login,
  revokeMember,
} from '@/services'
import { bootstrapData } from '@/shell/start/boot'
import {
  acknowledgeAccountDeleted,
  type DataChoice,
  erasePersonalData,
  eraseUserAccount,
  isSyncConnected,
  moveTransactionScope,
  reloadAfterSignIn,
  requestSync,
  settleSignIn,
  signOut,
  uploadQueueCount,
} from '@/sync'

type Row = Record<string, unknown>

/**
 * Signs in as the screens do. To a question about the device's data it gives the answer, or else the
 * first that is offered. Gives the question, or how the sign-in ended where there was none.
 */
async function signIn(email: string, password: string, answer?: DataChoice): Promise<string> {
  const questions: string[] = []
  const outcome = await settleSignIn(await login({ email, password }), async (question) => {
    questions.push(question.kind)
    return answer ?? question.choices[0]
  })
  if (outcome === 'reload') reloadAfterSignIn('/')
  return questions[0] ?? outcome
}

/** All rows that devices share, by table; the rates, which everyone gets, apart. */
async function contents(): Promise<Record<string, Row[]>> {
  const tables: Record<string, Row[]> = {}
  for (const table of [...WRITABLE_TABLES, 'spaces', 'space_members']) {
    tables[table] = await powerSync.getAll<Row>(`SELECT * FROM ${table} ORDER BY id`)
  }
  return tables
}

/** What the device has noted beside its database. */
const notes = (): Record<string, string | null> =>
  Object.fromEntries(
    Array.from({ length: localStorage.length }, (_, at) => localStorage.key(at) ?? '').map(
      (key) => [key, localStorage.getItem(key)],
    ),
  )

/** What tests have a device do. */
export const commands = {
  bootstrapData,
  signIn,
  signOut,
  requestSync,
  erasePersonalData,
  eraseUserAccount,
  acknowledgeAccountDeleted,
  contents,
  notes,
  uploadQueueCount,
  owner: localOwner.get,
  outcome: () => bootResult.get().outcome,
  isAuthenticated,
  /** How the sync stands, for the report of a failed test. */
  syncState: () => ({ isOn: isSyncConnected(), status: powerSync.currentStatus.getMessage() }),
  refusals: () => db.selectFrom('syncRejections').selectAll().execute(),
  query: (sql: string) => powerSync.getAll<Row>(sql),

  listAccountGroups,
  createAccount,
  getAccount,
  updateAccount,
  planAccountDeletion,
  deleteAccount,
  findOrCreateCurrentMonthlyPeriod,
  updateBudgetPeriod,
  createBudgetAllocation,
  updateUserSettings,
  createRecurringTransaction,
  updateRecurringTransaction,
  softDeleteRecurringTransaction,
  runRecurringCatchUpOnce,
  createTransaction,
  updateTransaction,
  softDeleteTransaction,
  transactionsWithin: (...days: Parameters<typeof transactionsQuery.within>) =>
    transactionsQuery.within(...days).execute(),
  moveTransactionScope,
  chooseScope,
  createSpace,
  createInvite,
  acceptInvite,
  leaveSpace,
  revokeMember,
  saveContributionAgreement,
  createContribution,
  confirmRecurringContribution,
  setContributionAmount,
  deleteContribution,
}

export type Commands = typeof commands
