import {
  buildReport,
  type CivilDay,
  type ReportInput,
  type ReportKind,
  type ReportModel,
} from '@/core'
import type { BudgetRecords } from '@/data/budget/useBudgetRecords'
import {
  isIntactAllocation,
  isIntactPeriod,
  splitIntact,
  splitTransactions,
} from '@/data/money/intact'
import { mainCurrencyOf } from '@/data/money/mainCurrency'
import type { TransactionRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import type { WeekStart } from '@/i18n'
import { localDayOf } from '@/i18n'

/** Which completed month or week is reported. */
export type ReportChoice = {
  kind: ReportKind
  /** Periods from the running one: -1 is the last completed. */
  offset: number
  today: Date
  weekStart: WeekStart
}

/** A month that had a budget may have lost it to a damaged record. */
export type SoundReport = Omit<ReportModel, 'budget'> & {
  budget: ReportModel['budget'] | 'damaged'
}

/** The report of a scope; null when nobody can tell in which currency it would be. */
export function reportOf(
  records: SoundRecords,
  choice: ReportChoice,
  scope: Scope['kind'],
  hasCategory: (id: string) => boolean,
): SoundReport | null {
  const model = buildReport({
    ...records,
    ...choice,
    today: localDayOf(choice.today),
    scope,
    knownCategory: hasCategory,
    isContribution: ({ contributionId }) => contributionId !== null,
  })
  const report = model && inKnownCurrencies(model)
  if (!report || report.budget) return report
  const { start, end } = report
  const isDamaged = records.damagedMonths.some(
    (days) => days && days.first < end && days.last >= start,
  )
  return isDamaged ? { ...report, budget: 'damaged' } : report
}

/** What all reports of a scope have in common. */
type SoundRecords = ReturnType<typeof soundRecords>

/**
 * The records without the damaged ones, of which only the days are left. Reports are leafed through,
 * and years of records take a while to check, so this is done beforehand.
 */
export function soundRecords(records: BudgetRecords) {
  const periods = splitIntact(records.periods, isIntactPeriod)
  const allocations = splitIntact(records.allocations, isIntactAllocation)
  const transactions = splitTransactions(records.transactions)
  const days = new Map(transactions.intact.map((row) => [row, localDayOf(row.date)]))
  const periodsById = new Map(records.periods.map((period) => [period.id, period]))
  const damagedMonths = periods.broken.map(daysOfPeriod)
  return {
    periods: periods.intact,
    allocations: allocations.intact,
    transactions: transactions.intact,
    dayOf: (row: TransactionRecord) => days.get(row) ?? localDayOf(row.date),
    damagedMonths,
    broken: [
      ...damagedMonths,
      ...allocations.broken.map((row) => daysOfPeriod(periodsById.get(row.budgetPeriodId))),
      ...transactions.broken.map(dayOfTransaction),
    ],
    currentMain: records.mainCurrency,
    reserve: records.plannedIn,
  }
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
