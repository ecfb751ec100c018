import { useBudget } from '@/data/budget/useBudget'
import { all } from '@/data/live/load'
import { useCategories } from '@/data/seeding/useCategories'
import { ReportEntry } from '@/shell/navigation/ReportEntry'
import { ScopeScreen } from '@/ui/scope/ScopeScreen'
import { useSpaceView } from '@/ui/scope/useSpaceView'
import { AskButton } from '../question/AskButton'
import { MonthBudget } from './MonthBudget'
import { BudgetSkeleton } from './skeletons'

/** The budget tab: this month's limit and envelopes of the active scope. */
export function BudgetScreen() {
  const view = useSpaceView()
  const load = all(useBudget(view.scope), useCategories(view.scope))
  return (
    <ScopeScreen
      name="budget"
      view={view}
      load={load}
      skeleton={<BudgetSkeleton />}
      actions={
        <>
          <ReportEntry variant="link" />
          <AskButton testID="budget-can-i-spend" />
        </>
      }
    >
      {([budget, categories]) => <MonthBudget budget={budget} categories={categories} />}
    </ScopeScreen>
  )
}
