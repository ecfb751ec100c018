import { expect, test } from 'vitest'
import { i18n } from '@/i18n'
import { KNOWN_CODES } from './rejectionCodes'
import { REASON_SIGNATURES } from './rejectionReasons'
import { describeBar, describeRejection } from './rejectionView'

const expense = { amount: 500, currency: 'EUR', type: 'expense', date: '2026-03-05T12:00:00' }

type Row = Parameters<typeof describeRejection>[0]

function describe({
  payload = expense,
  ...row
}: Partial<Omit<Row, 'payload'>> & { payload?: unknown }) {
  const refused = { id: '1', tableName: 'transactions', op: 'put', code: 'other', message: '' }
  return describeRejection({ ...refused, ...row, payload: JSON.stringify(payload) }, 'en')
}

const reason = (row: Parameters<typeof describe>[0]) =>
  describe(row).reason.replace('rejections.reason.', '')

test.for([
  ['missingOrInaccessible', { code: '23503' }],
  ['neutral', { code: '23503', op: 'delete' }],
  ['duplicate', { code: '23505', tableName: 'accounts' }],
  ['appError', { code: 'scope_immutable' }],
  ['ownerOnly', { code: 'role', tableName: 'spaces' }],
  ['personalErased', { code: 'personal_erased', op: 'delete', payload: null }],
  ['appOutdated', { code: '23514', payload: { type: 'transfer' } }],
  ['neutral', { code: '23514', payload: { type: 'transfer', transfer_amount: 1 } }],
  ['neutral', { code: '23514', payload: { type: 'transfer' }, op: 'patch' }],
  [
    'contributionPairMissing',
    { code: 'contribution_pair', message: 'first half: missing (23505)' },
  ],
  ['contributionPairDuplicate', { code: 'contribution_pair', message: 'missing_row 23505' }],
  ['contributionPairStale', { code: 'contribution_pair', message: 'first half is stale' }],
  ['contributionPair', { code: 'contribution_pair', message: 'Stale' }],
  ['neutral', { code: 'contribution_pair', tableName: 'accounts' }],
  ['moveStayedShared', { code: 'move_pair', op: 'move', payload: { space_id: null } }],
  ['moveStayedPersonal', { code: 'move_pair', op: 'move', payload: { space_id: 'home' } }],
  ['rateRestamp', { code: 'fx_rate_restamp', op: 'patch' }],
  ['tombstoneExpired', { code: 'tombstone_expired', tableName: 'accounts' }],
  ['amountMainIdentity', { code: 'amount_main_identity' }],
] as const)('%s is the reason for %o', ([expected, row]) => {
  expect(reason(row)).toBe(expected)
})

test('every code that a reason looks for can come', () => {
  const codes = REASON_SIGNATURES.flatMap(({ code }) => code.split('|'))
  expect(KNOWN_CODES).toEqual(expect.arrayContaining(codes))
})

test.for([
  ['Expense · March 5', {}],
  ['Income', { payload: { ...expense, type: 'income', date: 'soon' } }],
  ['Transaction', { payload: { amount: 500 }, op: 'patch' }],
  ['Transaction', { payload: null }],
  ['Account “Cash”', { tableName: 'accounts', payload: { name: 'Cash' } }],
  ['Category', { tableName: 'categories', payload: { name: '' } }],
  ['Budget', { tableName: 'budget_allocations' }],
  ['Record', { tableName: 'spaces', payload: { name: 'Home' } }],
] as const)('%s heads the card of %o', ([headline, row]) => {
  expect(describe(row).what(i18n.t)).toBe(headline)
})

test('a card tells what was lost and how much', () => {
  expect(describe({ op: 'move' })).toMatchObject({
    tag: 'rejections.tag.edited',
    amount: { minor: 500, currency: 'EUR', type: 'expense' },
  })
  expect(describe({ tableName: 'accounts' }).amount).toBeNull()
})

test('the bar counts what an erasure took apart from the rest', () => {
  const say = (codes: string[]) => describeBar(codes).map((sentence) => sentence(i18n.t))
  expect(say([])).toEqual([])
  expect(say(['personal_erased', '23503', 'personal_erased'])).toEqual([
    '2 entries were not saved: personal data was cleared on another device',
    '1 change was not saved on the server',
  ])
})
