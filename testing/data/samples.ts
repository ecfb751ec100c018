import type { NewRecord } from '@/data/schema/records'
import type { TableHandle } from '@/data/schema/tables'
import { randomUuid } from '@/platform/random'

/** The tables that the service keeps too. */
export type SampleTable = Exclude<
  TableHandle,
  | 'syncRejections'
  | 'localUser'
  | 'migrationSuperseded'
  | 'personalEpochState'
  | 'moveLinks'
  | 'unheardPostings'
  | 'fxRatesCache'
>

const FIRST_DAY = new Date('2026-01-01T00:00:00.000Z')

type Common = { id: string; userId: string; createdAt: Date; updatedAt: Date }

const SAMPLES: { [Table in SampleTable]: (common: Common) => NewRecord<Table> } = {
  userSettings: (common) => ({ ...common, mainCurrency: 'EUR', locale: 'en' }),
  accountGroups: (common) => ({ ...common, name: 'Group' }),
  accounts: (common) => ({
    ...common,
    groupId: 'group',
    name: 'Account',
    type: 'cash',
    currency: 'EUR',
  }),
  categories: (common) => ({
    ...common,
    name: 'Category',
    type: 'expense',
    icon: 'tag',
    color: '#888888',
  }),
  transactions: (common) => ({
    ...common,
    type: 'expense',
    amount: 100,
    currency: 'EUR',
    amountMain: 100,
    mainCurrency: 'EUR',
    fxRate: '1',
    accountId: 'account',
    date: FIRST_DAY,
  }),
  budgetPeriods: (common) => ({
    ...common,
    periodType: 'monthly',
    periodStart: '2026-01-01',
    periodEnd: '2026-01-31',
    currency: 'EUR',
  }),
  budgetAllocations: (common) => ({
    ...common,
    budgetPeriodId: 'period',
    categoryId: 'category',
    plannedAmount: 100,
    kind: 'fixed',
  }),
  recurringTransactions: (common) => ({
    ...common,
    type: 'expense',
    amount: 100,
    currency: 'EUR',
    accountId: 'account',
    rrule: 'FREQ=MONTHLY;BYMONTHDAY=1',
    nextDate: '2026-02-01',
  }),
  quickQueries: (common) => ({ ...common, amount: 100, currency: 'EUR' }),
  spaces: ({ userId, ...common }) => ({
    ...common,
    ownerUserId: userId,
    name: 'Space',
    currency: 'EUR',
  }),
  spaceMembers: (common) => ({
    ...common,
    spaceId: 'space',
    role: 'owner',
    displayName: 'Owner',
    joinedAt: FIRST_DAY,
  }),
  fxRates: ({ id }) => ({
    id,
    currency: 'EUR',
    date: '2026-01-01',
    perUsd: '0.9',
    source: 'yahoo',
  }),
  fxRateOverrides: (common) => ({
    ...common,
    baseCurrency: 'EUR',
    quoteCurrency: 'USD',
    rate: '1.1',
  }),
}

/** A plain, sound row of a table: tests name only the fields that they are about. */
export const sampleRow = (table: SampleTable, userId: string): { id: string } =>
  SAMPLES[table]({ id: randomUuid(), userId, createdAt: FIRST_DAY, updatedAt: FIRST_DAY })
