import type {
  AccountRecord,
  RecurringTransactionRecord,
  TransactionRecord,
} from '@/data/schema/records'

// Whole records, as a query would give them, for tests of code that never touches the database.

const CREATED = new Date('2026-01-01T00:00:00.000Z')

const common = {
  userId: 'owner',
  spaceId: null,
  createdAt: CREATED,
  updatedAt: CREATED,
  deletedAt: null,
}

export const accountRecord = (fields: Partial<AccountRecord> = {}): AccountRecord => ({
  ...common,
  id: 'account',
  groupId: 'group',
  name: 'Account',
  type: 'cash',
  currency: 'EUR',
  initialBalance: 0,
  initialFxRate: null,
  initialBalanceMain: null,
  initialMainCurrency: null,
  archived: false,
  sortOrder: 0,
  ...fields,
})

export const transactionRecord = (fields: Partial<TransactionRecord> = {}): TransactionRecord => ({
  ...common,
  id: 'transaction',
  type: 'expense',
  amount: 100,
  currency: 'EUR',
  amountMain: 100,
  mainCurrency: 'EUR',
  fxRate: '1',
  accountId: 'account',
  transferAccountId: null,
  transferAmount: null,
  transferFxRate: null,
  originalAmount: null,
  originalCurrency: null,
  originalFxRate: null,
  categoryId: null,
  date: CREATED,
  note: null,
  tags: [],
  recurringId: null,
  contributionId: null,
  agreementOrigin: null,
  ...fields,
})

/** An expense on the 1st of each month, which the user confirms. */
export const recurringRecord = (
  fields: Partial<RecurringTransactionRecord> = {},
): RecurringTransactionRecord => ({
  ...common,
  id: 'template',
  type: 'expense',
  amount: 100,
  currency: 'EUR',
  accountId: 'account',
  categoryId: null,
  rrule: 'FREQ=MONTHLY;BYMONTHDAY=1',
  nextDate: '2027-01-01',
  note: null,
  autoPost: false,
  targetAccountId: null,
  agreementSpaceId: null,
  ...fields,
})
