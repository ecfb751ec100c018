import { expect, test } from 'vitest'
import type { AccountRecord, TransactionRecord } from '@/data/schema/records'
import { budgetOf, common } from '../../../testing/data/marchBudget'
import { transactionRecord } from '../../../testing/data/records'
import { dashboardView } from './dashboardView'

const account = (fields: Partial<AccountRecord>): AccountRecord => ({
  ...common,
  id: 'card',
  groupId: 'group',
  name: 'Card',
  type: 'card',
  currency: 'EUR',
  initialBalance: 500,
  initialBalanceMain: null,
  initialMainCurrency: null,
  initialFxRate: null,
  archived: false,
  sortOrder: 0,
  ...fields,
})

const own = {
  accounts: [account({}), account({ id: 'old', archived: true, initialBalance: 20 })],
  transactions: [transactionRecord({ accountId: 'card', amount: 100, amountMain: 100 })],
  mainCurrency: 'EUR',
  leftOut: 1,
}
const empty = { accounts: [], transactions: [], mainCurrency: 'EUR', leftOut: 0 }
const budget = budgetOf([], { totalLimit: null })

test('the balance is always the user’s own, the rest that of the open budget', () => {
  const view = dashboardView({ shown: empty, personal: own, budget, isShared: true })
  expect(view.balance).toMatchObject({
    total: 420,
    currency: 'EUR',
    active: 1,
    archived: 1,
    broken: 1,
  })
  expect(view.accounts).toBeNull()
  expect(view.recent).toEqual([])
})

test('a newcomer sees neither an empty balance nor an empty list of accounts', () => {
  const fresh = dashboardView({ shown: empty, personal: empty, budget, isShared: false })
  expect(fresh).toMatchObject({ balance: null, accounts: null, hero: { kind: 'empty' } })
  const known = dashboardView({ shown: own, personal: own, budget, isShared: false })
  expect(known.accounts?.accounts).toMatchObject([{ balance: 400 }])
  expect(known.recent).toHaveLength(1)
})

test('the newest transactions have this morning’s coffee among them, whatever was posted for noon', () => {
  const at = (day: number, hour: number) => new Date(2026, 4, day, hour)
  const posted = Array.from({ length: 8 }, () =>
    transactionRecord({ recurringId: 'repeat', date: at(2, 12), createdAt: at(2, 8) }),
  )
  const coffee = transactionRecord({ note: 'coffee', date: at(2, 9), createdAt: at(2, 9) })
  const before = transactionRecord({ date: at(1, 9) })
  const recentOf = (...transactions: TransactionRecord[]) => {
    const shown = { ...own, transactions }
    const { recent } = dashboardView({ shown, personal: shown, budget, isShared: false })
    return recent.map((day) => day.transactions)
  }
  expect(recentOf(...posted, coffee, before)).toEqual([[coffee, ...posted.slice(1)]])
  expect(recentOf(...posted.slice(2), coffee, before, before)).toEqual([
    [coffee, ...posted.slice(2)],
    [before],
  ])
})
