import { useBudget } from '@/data/budget/useBudget'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { FabSpacer } from '@/shell/tabs/Fab'
import { Card } from '@/ui'
import { Box } from '@/ui/layer'
import { TabScroll } from '@/ui/page/scroll'
import { useSpaceView } from '@/ui/scope/useSpaceView'
import { PeriodFigures } from '../budget/PeriodFigures'
import { periodFigures } from '../budget/periodFigures'
import { QuickQueriesBlock } from '../checks/QuickQueriesBlock'
import { AskButton } from '../question/AskButton'
import { AgreementPrompt } from '../spaces/agreement/AgreementPrompt'
import { NewMonthCard } from '../spaces/agreement/NewMonthCard'
import { SpaceBalanceCard } from '../spaces/SpaceBalanceCard'

/** The home tab: the app's question, how the month stands, and the saved checks. */
export function HomeScreen() {
  const budget = useBudget(PERSONAL_SCOPE)
  const figures = budget.status === 'ready' ? periodFigures(budget.value) : null
  const { scope, space } = useSpaceView()
  return (
    <TabScroll>
      <Box p="$lg" gap="$lg" maxW="$formMax">
        <AskButton />
        {budget.status === 'ready' && figures && (
          <Card>
            <PeriodFigures figures={figures} currency={budget.value.current.currency} />
          </Card>
        )}
        {space && scope.kind === 'space' && (
          <>
            <NewMonthCard space={space} />
            <AgreementPrompt space={space} />
          </>
        )}
        {space && <SpaceBalanceCard space={space} />}
        <QuickQueriesBlock budget={budget} />
      </Box>
      <FabSpacer />
    </TabScroll>
  )
}
