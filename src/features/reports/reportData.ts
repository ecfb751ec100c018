import {
  buildReport,
  type CivilDay,
  type ReportInput,
  type ReportKind,
  type ReportModel,
} from '@/core'
import type { BudgetRecords } from '@/data/budget/useBudgetRecords'
import { isIntactAllocation, isIntactPeriod, isIntactTransaction } from '@/data/money/intact'
import { mainCurrencyOf } from '@/data/money/mainCurrency'
import { localDayOf } from '@/data/owner/days'
import type { Scope } from '@/data/scope/scope'
import type { WeekStart } from '@/i18n'

/** Which completed month or week is reported. */
export type ReportChoice = {
  kind: ReportKind
  /** Periods from the running one: -1 is the last completed. */
  offset: number
  today: Date
  weekStart: WeekStart
}

/** The report of a scope; null when nobody can tell in which currency it would be. */
export function reportOf(
  records: BudgetRecords,
  choice: ReportChoice,
  scope: Scope['kind'],
  hasCategory: (id: string) => boolean,
): ReportModel | null {
  const model = buildReport({
    ...choice,
    today: localDayOf(choice.today),
    scope,
    currentMain: records.mainCurrency,
    periods: records.periods.filter(isIntactPeriod),
    allocations: records.allocations.filter(isIntactAllocation),
    transactions: records.transactions.filter(isIntactTransaction),
    broken: brokenSpans(records),
    dayOf: ({ date }) => localDayOf(date),
    knownCategory: hasCategory,
    isContribution: ({ contributionId }) => contributionId !== null,
    reserve: records.plannedIn,
  })
  return model && inKnownCurrencies(model)
}

/** Without figures in a currency that this version can't write. */
function inKnownCurrencies(model: ReportModel): ReportModel | null {
  const { budget, canSpend } = model
  const isKnown = ({ currency }: { currency: string }) => mainCurrencyOf(currency) !== null
  if (!isKnown(model)) return null
  return {
    ...model,
    budget: budget && isKnown(budget) ? budget : null,
    canSpend: canSpend && { ...canSpend, amount: isKnown(canSpend) ? canSpend.amount : null },
  }
}

type Span = ReportInput['broken'][number]

/** The days that each damaged row would have touched; null for one that tells no usable day. */
export function brokenSpans({
  periods,
  allocations,
  transactions,
}: Pick<BudgetRecords, 'periods' | 'allocations' | 'transactions'>): Span[] {
  const periodsById = new Map(periods.map((period) => [period.id, period]))
  return [
    ...periods.filter((row) => !isIntactPeriod(row)).map(daysOfPeriod),
    ...allocations
      .filter((row) => !isIntactAllocation(row))
      .map((row) => daysOfPeriod(periodsById.get(row.budgetPeriodId))),
    ...transactions.filter((row) => !isIntactTransaction(row)).map(dayOfTransaction),
  ]
}

// Damaged rows break the types of their records, so nothing here trusts them.

function daysOfPeriod(period?: { periodStart: unknown; periodEnd: unknown }): Span {
  if (!isDayText(period?.periodStart) || !isDayText(period.periodEnd)) return null
  const [first = '', last = ''] = [period.periodStart, period.periodEnd].sort()
  return { first, last }
}

function dayOfTransaction({ date }: { date: unknown }): Span {
  if (!(date instanceof Date) || Number.isNaN(date.getTime())) return null
  const day = localDayOf(date)
  return { first: day, last: day }
}

const isDayText = (value: unknown): value is CivilDay =>
  typeof value === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(value)
