import { useBudget } from '@/data/budget/useBudget'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { localeOf, useToday, useTranslation } from '@/i18n'
import { FabSpacer } from '@/shell/tabs/Fab'
import { Card } from '@/ui'
import { Box } from '@/ui/layer'
import { DockSpacer, TabScroll } from '@/ui/page/scroll'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { PeriodFigures } from '../budget/PeriodFigures'
import { periodFigures } from '../budget/periodFigures'
import { QuickQueriesBlock } from '../checks/QuickQueriesBlock'
import { AskButton } from '../question/AskButton'

/** The home tab: the app's question, how the month stands, and the saved checks. */
export function HomeScreen() {
  const { language } = useTranslation()
  const budget = useBudget(useToday(), PERSONAL_SCOPE)
  const figures = budget.status === 'ready' ? periodFigures(budget) : null
  const wide = useWideWeb()
  return (
    <TabScroll wide={wide}>
      <Box p="$lg" gap="$lg" maxW="$formMax">
        <AskButton />
        {budget.status === 'ready' && figures && (
          <Card>
            <PeriodFigures figures={figures} currency={budget.current.currency} />
          </Card>
        )}
        <QuickQueriesBlock budget={budget} locale={localeOf(language)} />
      </Box>
      {!wide && <FabSpacer />}
      <DockSpacer />
    </TabScroll>
  )
}
