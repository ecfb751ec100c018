import type { SpaceRecord } from '@/data/schema/records'
import { FabSpacer } from '@/shell/tabs/Fab'
import { Box, Row } from '@/ui/layer'
import { MissingPart } from '@/ui/lists/MissingPart'
import { ScopeScreen } from '@/ui/scope/ScopeScreen'
import { type SpaceView, useSpaceView } from '@/ui/scope/useSpaceView'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { QuickQueriesBlock } from '../checks/QuickQueriesBlock'
import { AskButton } from '../question/AskButton'
import { AgreementPrompt } from '../spaces/agreement/AgreementPrompt'
import { NewMonthCard } from '../spaces/agreement/NewMonthCard'
import { SpaceBalanceCard } from '../spaces/SpaceBalanceCard'
import { AccountsCard } from './AccountsCard'
import { BalanceTile } from './BalanceTile'
import { HomeHero } from './HomeHero'
import { HomeSetupList } from './HomeSetupList'
import { HomeSkeleton } from './homeSkeletons'
import { RecentTransactions } from './RecentTransactions'
import { RepeatBlock } from './RepeatBlock'
import { type HomeFrame, useHomeFrame } from './useHomeFrame'

/** The home tab: what can be spent today, what the accounts hold and what comes next. */
export function DashboardScreen() {
  const view = useSpaceView()
  const frame = useHomeFrame(view.scope)
  // Only while the shared budget is the one that is open.
  const shared = view.scope.kind === 'space' ? view.space : null
  return (
    <ScopeScreen name="home" view={view} load={frame} skeleton={<HomeSkeleton />}>
      {(home) => (
        <>
          <Dashboard view={view} shared={shared} home={home} />
          {/* Apart from the cards, which change their places with the width of the window. */}
          {shared && <AgreementPrompt space={shared} />}
        </>
      )}
    </ScopeScreen>
  )
}

function Dashboard({
  view: { scope, space },
  shared,
  home,
}: {
  view: SpaceView
  shared: SpaceRecord | null
  home: HomeFrame
}) {
  const wide = useWideWeb()
  const { dashboard, budget, accounts, categories } = home

  const hero = dashboard.hero.kind !== 'unknown' && (
    <HomeHero state={dashboard.hero} spaceName={shared?.name ?? null} />
  )
  const nextSteps = <NextSteps hero={dashboard.hero} />
  const newMonth = shared && <NewMonthCard space={shared} />
  const notice = <MissingPart load={budget} />
  const spaceBalance = space && <SpaceBalanceCard space={space} contribute={!shared} />
  const checks = (
    <QuickQueriesBlock
      checks={home.checks}
      noted={!shared && (dashboard.hero.kind === 'pace' || dashboard.hero.kind === 'over')}
    />
  )
  const balance = dashboard.balance && (
    <BalanceTile balance={dashboard.balance} hasSpace={space !== null} />
  )
  const accountsCard = dashboard.accounts && <AccountsCard {...dashboard.accounts} />
  const repeats = <RepeatBlock scope={scope} categories={categories} />
  const recent = (
    <RecentTransactions
      days={dashboard.recent}
      space={space}
      accounts={accounts}
      categories={categories}
    />
  )

  if (!wide) {
    return (
      <>
        {hero}
        {nextSteps}
        {newMonth}
        {spaceBalance}
        {notice}
        {checks}
        {balance}
        {accountsCard}
        {repeats}
        {recent}
        <FabSpacer />
      </>
    )
  }
  return (
    <>
      {(hero || balance) && (
        <Row testID="home-tiles" gap="$lg">
          {hero && (
            <Row testID="home-hero-share" flex={3}>
              {hero}
            </Row>
          )}
          {balance && (
            <Row testID="home-balance-share" flex={2}>
              {balance}
            </Row>
          )}
        </Row>
      )}
      <Row gap="$lg" alignItems="flex-start">
        <Box flex={3} gap="$lg">
          {nextSteps}
          {newMonth}
          {notice}
          {accountsCard && recent}
        </Box>
        <Box flex={2} gap="$lg">
          {spaceBalance}
          {/* Beside the first steps, where there are no accounts yet, the list takes their place. */}
          {accountsCard ?? recent}
          {checks}
          {repeats}
        </Box>
      </Row>
    </>
  )
}

/** Without a daily figure: the way to one, and the question, which can be asked all the same. */
function NextSteps({ hero }: { hero: HomeFrame['dashboard']['hero'] }) {
  if (hero.kind !== 'empty' && hero.kind !== 'unknown') return null
  return (
    <>
      {hero.kind === 'empty' && <HomeSetupList steps={hero.steps} />}
      {/* No wider than it has to be, or the add button would float over it. */}
      <AskButton testID="home-can-i-spend" variant="tonal" alignSelf="flex-start" />
    </>
  )
}
