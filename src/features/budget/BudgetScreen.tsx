import { categoriesQuery } from '@/data/access/categories'
import { useBudget } from '@/data/budget/useBudget'
import { useMonthPeriod } from '@/data/budget/useMonthPeriod'
import type { NotReady } from '@/data/live/loadState'
import { useCategories } from '@/data/seeding/useCategories'
import { useToday, useTranslation } from '@/i18n'
import { AppText, Notice, QueryState } from '@/ui'
import { Box } from '@/ui/layer'
import { WideScroll } from '@/ui/page/scroll'
import { ClosedSpaceNotice } from '@/ui/scope/ClosedSpaceNotice'
import { ScopeLoading } from '@/ui/scope/ScopeLoading'
import { type SpaceView, useSpaceView } from '@/ui/scope/useSpaceView'
import { Centred } from '@/ui/states/QueryState'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { MonthBudget } from './MonthBudget'
import { BudgetSkeleton } from './skeletons'

/** The budget tab: this month's limit and envelopes of the active scope. */
export function BudgetScreen() {
  const { t } = useTranslation()
  const today = useToday()
  const space = useSpaceView()
  const budget = useBudget(today, space.scope)
  const categories = useCategories(() => categoriesQuery.active(space.scope))
  const month = useMonthPeriod(budget.status === 'no-period', today, space.scope)

  if (space.closed) return <ClosedSpaceNotice closed={space.closed} />
  if (space.state) return <Waiting space={space} state={space.state} />
  if (budget.status === 'blocked') return <Waiting space={space} state={budget.state} />
  if (categories.status !== 'ready') return <Waiting space={space} state={categories} />

  switch (budget.status) {
    case 'bad-currency':
      return (
        <Box p="$lg">
          <Notice
            testID="budget-bad-currency"
            tone="warning"
            text={t('settings.currencyUnrecognized', { code: budget.raw })}
          />
        </Box>
      )
    case 'no-currency':
      return (
        <Centred>
          <AppText color="$textSecondary" textAlign="center">
            {t('state.notComputed')}
          </AppText>
        </Centred>
      )
    case 'no-period':
      return <QueryState state={month.state} onRetry={month.retry} />
    case 'ready':
      return <MonthBudget space={space} budget={budget} categories={categories.rows} />
  }
}

function Waiting({ space, state }: { space: SpaceView; state: NotReady }) {
  const wide = useWideWeb()
  const waiting = (
    <ScopeLoading
      view={space}
      state={state}
      compact={wide}
      skeleton={<BudgetSkeleton wide={wide} />}
      gap={wide ? '$xl' : '$lg'}
    />
  )
  // The placeholder lies in the column of the budget that will take its place.
  return wide && state.status === 'loading' ? <WideScroll>{waiting}</WideScroll> : waiting
}
