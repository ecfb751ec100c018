import type { AmountMinor, CanISpendResult, CategoryEnvelope, CivilDay, RateString } from '@/core'
import { localDayOf } from '@/i18n'
import {
  isIntactAllocation,
  isIntactPeriod,
  isIntactTemplate,
  splitIntact,
  splitTransactions,
} from '../money/intact'
import { mainCurrencyState } from '../money/mainCurrency'
import type {
  BudgetAllocationRecord,
  BudgetPeriodRecord,
  RecurringTransactionRecord,
  TransactionRecord,
} from '../schema/records'
import {
  type BudgetChain,
  type BudgetMonth,
  buildMonthlyChain,
  canISpend,
  categoryEnvelopes,
  currentSnapshot,
  dailyPace,
  discretionaryPool,
  freeToSpend,
  NO_PLANNED,
  otherMainExpenses,
  type PlannedItem,
  type PlannedObligations,
  periodSpent,
  plannedObligations,
  reserveBreakdown,
} from './localDayMath'

/** Damaged records that were left out of every figure. */
type ExcludedCounts = { periods: number; allocations: number; transactions: number }

/** The running month of a scope. All amounts are in the period's own currency, `current.currency`. */
export type Budget = {
  /** The scope's main currency now; the period keeps the one it began with. */
  mainCurrency: string
  excluded: ExcludedCounts
  /** Expenses of the month that no figure counts, since they are not in its currency. */
  otherMain: number
  current: BudgetPeriodRecord
  currentAllocations: readonly BudgetAllocationRecord[]
  spent: AmountMinor
  /** Below 0 when overspent. Like `pace` and `pool` null without a total limit. */
  free: AmountMinor | null
  /** What may be spent a day until the month ends. */
  pace: AmountMinor | null
  /** What the limit leaves beside all planned allocations. */
  pool: AmountMinor | null
  /** Held back for what is still to be paid this month. */
  reserved: AmountMinor
  reserve: {
    items: readonly PlannedItem[]
    /** Of unspent fixed allocations, what no planned obligation covers. */
    fixedBeyondPlanned: AmountMinor
    /** Recurring templates left out because nothing converts them. */
    withoutRate: number
  }
  plannedSum: AmountMinor
  /** More is planned than the total limit allows. */
  overLimit: boolean
  envelopeFor: (categoryId: string) => CategoryEnvelope
  /** Judges an expense; the category is "" for a question without one. */
  canSpend: (amount: AmountMinor, categoryId: string) => BudgetAnswer
}

/** An answer, with what it had to leave out. */
export type BudgetAnswer = CanISpendResult & Pick<Budget, 'otherMain'>

/** The months of a scope, and how many damaged records they had to do without. */
export type Months = { chain: BudgetChain; excluded: ExcludedCounts }

/** Builds the chain of months from the intact records, and counts the others. */
export function budgetChainOf(
  periods: readonly BudgetPeriodRecord[],
  allocations: readonly BudgetAllocationRecord[],
  transactions: readonly TransactionRecord[],
  today: Date,
): Months {
  const period = splitIntact(periods, isIntactPeriod)
  const allocation = splitIntact(allocations, isIntactAllocation)
  const transaction = splitTransactions(transactions)
  return {
    chain: buildMonthlyChain(period.intact, allocation.intact, transaction.intact, today),
    excluded: {
      periods: period.broken.length,
      allocations: allocation.broken.length,
      transactions: transaction.broken.length,
    },
  }
}

/** What still exists in all scopes of the owner: only templates that rest on it are reserved for. */
type ReserveLiveSets = {
  accounts: readonly { id: string }[]
  categories: readonly { id: string }[]
  members: readonly { spaceId: string; userId: string }[]
}

export function splitReserveLiveSets(
  rows: readonly { kind: string; id: string; spaceId: string | null }[],
): ReserveLiveSets {
  const idsOf = (wanted: string) =>
    rows.filter(({ kind }) => kind === wanted).map(({ id }) => ({ id }))
  return {
    accounts: idsOf('account'),
    categories: idsOf('category'),
    members: rows.flatMap(({ kind, id, spaceId }) =>
      kind === 'member' && spaceId !== null ? [{ spaceId, userId: id }] : [],
    ),
  }
}

/** What recurring templates still take out of a period. */
export function budgetPlanned(input: {
  templates: readonly RecurringTransactionRecord[]
  spaceAccounts: readonly {
    id: string
    spaceName: string
    joinedAt: Date | null
    joinedDay: CivilDay | null
  }[]
  live: ReserveLiveSets
  today: Date
  period: Pick<BudgetPeriodRecord, 'periodEnd' | 'currency'>
  rateOf: (from: string, to: string) => RateString | null
  contributionCategoryId: string | null
}): PlannedObligations {
  const { templates, live, today, period, rateOf, contributionCategoryId } = input
  const membersBySpace = new Map<string, Set<string>>()
  for (const { spaceId, userId } of live.members) {
    const members = membersBySpace.get(spaceId)
    if (members) members.add(userId)
    else membersBySpace.set(spaceId, new Set([userId]))
  }
  return plannedObligations({
    templates: templates.filter(isIntactTemplate),
    todayISO: localDayOf(today),
    periodEnd: period.periodEnd,
    periodCurrency: period.currency,
    rateOf,
    contributionCategoryId,
    liveTargets: new Map(input.spaceAccounts.map((account) => [account.id, account])),
    live: {
      accountIds: new Set(live.accounts.map(({ id }) => id)),
      categoryIds: new Set(live.categories.map(({ id }) => id)),
      membersBySpace,
    },
  })
}

/** The budget of the running month, or what it lacks. */
type RunningBudget =
  | { status: 'ready'; value: Budget }
  | { status: 'no-currency'; unknown?: string }
  /** A month that is damaged counts as none, and nothing may take its place. */
  | { status: 'no-month'; excluded: ExcludedCounts }

export function runningBudget(
  months: Months,
  storedCurrency: string | null | undefined,
  today: Date,
  plannedIn: (period: BudgetPeriodRecord) => PlannedObligations,
): RunningBudget {
  const currency = mainCurrencyState(storedCurrency)
  if (currency.status === 'unrecognized') return { status: 'no-currency', unknown: currency.raw }
  if (currency.status === 'missing') return { status: 'no-currency' }
  const month = currentSnapshot(months.chain, today)
  if (!month) return { status: 'no-month', excluded: months.excluded }
  const planned = plannedIn(month.period)
  return { status: 'ready', value: budgetOfMonth(months, month, currency.code, today, planned) }
}

export function budgetOfMonth(
  { chain, excluded }: Months,
  month: BudgetMonth,
  mainCurrency: string,
  today: Date,
  { obligations, items, withoutRate }: PlannedObligations = NO_PLANNED,
): Budget {
  const { period, allocations } = month
  const { total, fixedBeyondPlanned } = reserveBreakdown(chain, obligations)
  const plannedSum = allocations
    .filter(({ kind }) => kind !== 'discretionary')
    .reduce((sum, { plannedAmount }) => sum + (plannedAmount ?? 0), 0)
  const envelopeFor = categoryEnvelopes(chain)
  const otherMain = otherMainExpenses(month)
  return {
    mainCurrency,
    excluded,
    otherMain,
    current: period,
    currentAllocations: allocations,
    spent: periodSpent(chain),
    free: freeToSpend(chain, obligations),
    pace: dailyPace(chain, today, obligations),
    pool: discretionaryPool(month),
    reserved: total,
    reserve: { items, fixedBeyondPlanned, withoutRate },
    plannedSum,
    overLimit: period.totalLimit !== null && plannedSum > period.totalLimit,
    envelopeFor,
    canSpend: (amount, categoryId) => ({
      ...canISpend(amount, categoryId, chain, today, obligations),
      otherMain,
    }),
  }
}

/** Whether there is anything to tell of money set aside, be it only that a rate is missing. */
export const hasReserve = ({ reserve }: Budget): boolean =>
  reserve.items.length > 0 || reserve.fixedBeyondPlanned > 0 || reserve.withoutRate > 0
