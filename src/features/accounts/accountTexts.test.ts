import { expect, test } from 'vitest'
import type { AccountDeletion } from '@/data/access/accountDeletion'
import { i18n } from '@/i18n'
import { accountsCountCaption, archiveText, deleteButtonText, deletionText } from './accountTexts'

const { t } = i18n
const words = { t, locale: 'en' } as const

const usd = (amount: number) => ({ amount, currency: 'USD' })

const empty: AccountDeletion = {
  accountId: 'card',
  blockedBy: null,
  isShared: false,
  transactionIds: [],
  templateIds: [],
  transfers: [],
  pastPeriods: false,
  balance: usd(0),
  totalChange: usd(0),
}

const END = 'This cannot be undone.'

test.for<[string, Partial<AccountDeletion>, boolean, string[]]>([
  ['an empty account', {}, false, []],
  [
    'a debt',
    { balance: usd(-5_000), totalChange: usd(5_000) },
    false,
    ['Account balance: −50.00 USD.', 'Your “Total balance” will increase by 50.00 USD.'],
  ],
  [
    'money beside a shared budget',
    { balance: usd(5_000), totalChange: usd(-5_000) },
    true,
    ['Account balance: 50.00 USD.', 'Your “Personal” balance will decrease by 50.00 USD.'],
  ],
  [
    'shared money that was never counted',
    { isShared: true, balance: usd(5_000) },
    true,
    ['Account balance: 50.00 USD.', 'The shared budget balance will not change.'],
  ],
  [
    'a damaged account',
    { balance: null, totalChange: usd(1) },
    false,
    ['The amount could not be calculated.'],
  ],
  [
    'an unknown main currency',
    { totalChange: null },
    false,
    ['The change in the total could not be calculated.'],
  ],
])('the deletion of %s names what changes', ([, plan, hasSpace, lines]) => {
  const text = deletionText({ ...empty, ...plan }, hasSpace, words).replaceAll('\u00a0', ' ')
  expect(text.split('\n\n')).toEqual([...lines, END])
})

test('all that goes with an account is told in order, and counted on the button', () => {
  const plan: AccountDeletion = {
    ...empty,
    transactionIds: ['a', 'b', 'c'],
    templateIds: ['d'],
    transfers: [
      { accountId: 'cash', name: 'Cash', count: 2, balanceChange: usd(-80_000) },
      { accountId: 'gone', name: '', count: 1, balanceChange: null },
    ],
    pastPeriods: true,
  }
  expect(deletionText(plan, false, words).replaceAll('\u00a0', ' ').split('\n\n')).toEqual([
    'The transactions leave your history and totals.',
    '3 transfers go away, other account balances change:',
    '“Cash”: −800.00 USD',
    '“”: amount not known yet',
    '1 recurring item on this account will be deleted.',
    'Past budget periods change too: their spending and carry over to the current period.',
    END,
  ])
  expect(deleteButtonText(plan, t)).toBe('Delete account and 3 transactions')
  expect(deleteButtonText({ ...plan, transactionIds: [] }, t)).toBe(
    'Delete account and 1 recurring item',
  )
  expect(deleteButtonText(empty, t)).toBe('Delete account')
})

test('the archive tells only what stays in force', () => {
  const lines = archiveText({ balanceNonZero: false, recurringCount: 2 }, t).split('\n\n')
  expect(lines.slice(1)).toEqual(['2 recurring items on this account will keep running.'])
})

test('archived accounts are counted apart', () => {
  expect([accountsCountCaption(2, 1, t), accountsCountCaption(1, 0, t)]).toEqual([
    '2 accounts, 1 archived',
    '1 account',
  ])
})
