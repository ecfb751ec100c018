import type { AmountMinor, PeriodSummary } from '@/core'
import type { Scope } from '@/data/scope/scope'
import type { PlainMessageKey } from '@/i18n'

export type SummaryFigure = {
  id: 'expense' | 'income' | 'contributions' | 'net'
  label: PlainMessageKey
  amount: AmountMinor
}

/** What a period came to, figure by figure; contributions only where there were any. */
export function summaryFigures(
  { expense, income, contributions, net }: Omit<PeriodSummary, 'otherMain'>,
  scope: Scope['kind'],
): SummaryFigure[] {
  const figures: SummaryFigure[] = [
    { id: 'expense', label: 'tx.summary.expense', amount: expense },
    { id: 'income', label: 'tx.summary.income', amount: income },
    {
      id: 'contributions',
      // The same money leaves one budget and reaches the other.
      label: scope === 'personal' ? 'tx.summary.contributionsOut' : 'tx.summary.contributionsIn',
      amount: contributions,
    },
    { id: 'net', label: 'tx.summary.net', amount: net },
  ]
  return figures.filter(({ id, amount }) => id !== 'contributions' || amount > 0)
}
