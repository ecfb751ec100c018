import { expect, test } from 'vitest'
import { defaultDatePrefs, i18n } from '@/i18n'
import { transactionRecord } from '../../../../testing/data/records'
import { type RowSources, rowAccounts, rowDetails, rowMeta, rowTitle } from './rowText'

const sources: RowSources = {
  t: i18n.t,
  prefs: defaultDatePrefs('en'),
  accounts: new Map([
    ['card', 'Card'],
    ['savings', 'Savings'],
  ]),
  categories: new Map([
    ['food', { name: 'Food', icon: 'coffee', type: 'expense' }],
    ['given', { name: 'Given', icon: 'gift', type: 'expense' }],
  ]),
  ownerId: 'ann',
  space: { id: 'home', name: 'Home' },
  members: new Map([
    ['ann', 'Ann'],
    ['ben', 'Ben'],
    ['cat', ''],
  ]),
  contributionSpaces: new Map([
    ['pair', 'home'],
    ['old pair', 'former home'],
  ]),
  contributionCategoryId: 'given',
}

const transfer = { type: 'transfer', transferAccountId: 'savings' } as const
const given = { categoryId: 'given', contributionId: 'pair' }
const received = { type: 'income', spaceId: 'home', contributionId: 'pair' } as const

test.for([
  ['Food', '', { categoryId: 'food' }, {}],
  ['No category', '', { categoryId: 'deleted' }, {}],
  ['Savings', '', transfer, {}],
  ['Transfer', '', { ...transfer, transferAccountId: 'deleted' }, {}],
  ['Food', 'you', { categoryId: 'food', spaceId: 'home' }, {}],
  ['Food', 'Former member', { categoryId: 'food', spaceId: 'home', userId: 'dan' }, {}],
  ['Food', '', { categoryId: 'food', spaceId: 'home', userId: 'dan' }, { members: null }],
  ['Contribution · Ben', 'Ben · part of a contribution', { ...received, userId: 'ben' }, {}],
  ['No category', 'part of a contribution', { ...received, userId: 'cat' }, {}],
  ['Shared budget “Home”', 'part of a contribution', given, {}],
  ['Given', 'part of a contribution', given, { space: null }],
  ['Given', 'part of a contribution', { ...given, contributionId: 'old pair' }, {}],
  ['Contribution to a deleted budget', '', { categoryId: 'given' }, {}],
  ['Given', '', { categoryId: 'given' }, { contributionCategoryId: null }],
] as const)('"%s" (%s)', ([title, meta, fields, known]) => {
  const tx = transactionRecord({ userId: 'ann', ...fields })
  const shown = { ...sources, ...known }
  expect([rowTitle(tx, shown), rowMeta(tx, shown)]).toEqual([title, meta])
})

test.for([
  [{ note: 'lunch' }, ['Card', 'lunch'], 'Card'],
  [{ accountId: 'deleted', note: '  ' }, ['', ''], ''],
  [{ ...given, note: 'rent' }, ['Card', 'part of a contribution · rent'], 'Card'],
  [transfer, ['From: Card', ''], 'Card → Savings'],
  [{ ...transfer, transferAccountId: 'deleted' }, ['From: Card', ''], 'Card → '],
] as const)('%o tells %o', ([fields, [account, rest], inTable]) => {
  const date = new Date(2026, 4, 3, 9, 5)
  const tx = transactionRecord({ accountId: 'card', date, ...fields })
  expect(rowDetails(tx, sources)).toEqual({ account, time: '09:05', rest })
  expect(rowAccounts(tx, sources)).toBe(inTable)
})
