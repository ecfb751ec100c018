/*
 * Works out the two budget figures of a report by building a chain of monthly periods up to a
 * chosen day and taking the snapshot for that day. The result of a past month needs two chains,
 * one to its last day and one to the day after, to see what moved on. The amount for today needs
 * only the chain up to today, whatever range is reported.
 */
import { addCivilDays } from '../calendar/days'
import { freeToSpend } from './budget'
import { envelopeFrom } from './envelopes'
import { buildMonthlyChain, currentSnapshot } from './periodChain'
import type { SummaryRange } from './periodSummary'
import { percentOfSums } from './reportCategories'
import type { ReportBudget, ReportCanSpend, ReportInput } from './reportModel'
import type { BudgetAllocationRow, BudgetPeriodRow, ReportRow } from './rows'
import { chainSpending } from './spending'
import { compareTexts } from './textOrder'

/** How the budget of the reported month ended; null when the month had none. */
export function reportBudget<
  T extends ReportRow,
  P extends BudgetPeriodRow,
  A extends BudgetAllocationRow,
>(range: SummaryRange, input: ReportInput<T, P, A>): ReportBudget | null {
  const { periods, allocations, transactions } = input
  // The end of a range is exclusive, so the month's own last day lies one day before it.
  const lastDay = addCivilDays(range.end, -1)
  const chain = buildMonthlyChain(periods, allocations, transactions, lastDay)
  const month = currentSnapshot(chain, lastDay)
  if (!month) return null

  // The next month's chain begins with this month's, so that one look at the rows serves both.
  const nextChain = buildMonthlyChain(periods, allocations, transactions, range.end)
  // Spending is computed once on the longer chain and also read with the shorter one, which works
  // only while both begin with the same months.
  const spending = chainSpending(nextChain, input.dayOf)

  // Categories without a planned amount can't be overspent. A plan of 20 with 50 spent has -30
  // remaining and is listed as 30; an unknown remainder becomes 0 and is filtered out.
  const overspent = month.allocations
    .filter(({ plannedAmount }) => plannedAmount !== null)
    .map(({ categoryId }) => ({
      categoryId,
      amount: -(envelopeFrom(categoryId, chain, spending).remaining ?? 0),
    }))
    .filter(({ amount }) => amount > 0)
    .sort((a, b) => b.amount - a.amount || compareTexts(a.categoryId, b.categoryId))

  const nextMonth = currentSnapshot(nextChain, range.end)
  const carryOver = nextMonth
    ? nextMonth.allocations.reduce((sum, { categoryId, plannedAmount }) => {
        // The envelope's plan includes what was carried in, so taking off the month's own
        // allocation leaves the carried part: 170 - 100 = 70.
        const { planned } = envelopeFrom(categoryId, nextChain, spending)
        return planned === null || plannedAmount === null ? sum : sum + planned - plannedAmount
      }, 0)
    : null

  const { currency, totalLimit: limit } = month.period
  // The reported month is last in the shorter chain, so this index finds it in the longer one too,
  // where the last entry may be the next month.
  const spent = spending.totals[chain.length - 1] ?? 0
  const percent = limit === null ? null : percentOfSums(spent, limit)
  return { currency, limit, spent, percent, overspent, carryOver }
}

/** What the running month still allows today; null when it has no budget. */
export function reportCanSpend<
  T extends ReportRow,
  P extends BudgetPeriodRow,
  A extends BudgetAllocationRow,
>(input: ReportInput<T, P, A>): ReportCanSpend | null {
  const { periods, allocations, transactions, today, dayOf } = input
  const chain = buildMonthlyChain(periods, allocations, transactions, today)
  const month = currentSnapshot(chain, today)
  if (!month) return null
  // The reserve is asked for only once a budget is found, because it depends on that period.
  const { obligations, withoutRate } = input.reserve(month.period)
  return {
    amount: freeToSpend(chain, dayOf, obligations),
    currency: month.period.currency,
    withoutRate,
  }
}
