import { formatDate, useDateFormatPrefs, useTranslation } from '@/i18n'
import { openContribute } from '@/shell/navigation/space'
import { AppText, Button, Card, Money } from '@/ui'
import { Box, Row } from '@/ui/layer'
import { OtherMainNote } from '@/ui/states/OtherMainNote'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { AskButton } from '../question/AskButton'
import { HERO_EMPTY_TITLE_KEY, type HomeHeroState } from './heroState'
import { homeHeroShape } from './homeHeroShape'

type Known = Exclude<HomeHeroState, { kind: 'unknown' }>
type Of<Kind extends Known['kind']> = Extract<Known, { kind: Kind }>
/** The name of the shared budget that is open, if one is. */
type Place = { spaceName: string | null }

/** What may be spent today, as the first and largest thing that the home tab says. */
export function HomeHero({ state, spaceName }: { state: Known } & Place) {
  const wide = useWideWeb()
  const isEmpty = state.kind === 'empty'
  return (
    <Card
      tone={isEmpty && wide ? 'surface' : 'hero'}
      testID={testIdOf(state)}
      {...homeHeroShape(wide).frame}
    >
      {/* Read out in one go. */}
      <Box testID="home-hero-summary" accessible gap="$xs">
        {state.kind === 'pace' && <Pace state={state} spaceName={spaceName} />}
        {state.kind === 'over' && <Over state={state} spaceName={spaceName} />}
        {state.kind === 'empty' ? (
          <Empty state={state} spaceName={spaceName} />
        ) : (
          <OtherMainNote count={state.otherMain} currency={state.currency} />
        )}
      </Box>
      <Actions shared={spaceName !== null} ask={!isEmpty} />
    </Card>
  )
}

function testIdOf(state: Known): string {
  if (state.kind === 'over') return `home-hero-over-${state.reason}`
  return state.kind === 'empty' ? 'home-hero-empty' : 'home-hero'
}

const useShape = () => homeHeroShape(useWideWeb())

/** A line above the figure, which also tells whose budget it is. */
function Eyebrow({ spaceName, children, testID }: Place & { children: string; testID?: string }) {
  const { t } = useTranslation()
  return (
    <AppText testID={testID} size={useShape().eyebrow} color="$textSecondary">
      {spaceName === null
        ? children
        : t('dashboard.spaceEyebrow', { space: spaceName, text: children })}
    </AppText>
  )
}

function Pace({ state, spaceName }: { state: Of<'pace'> } & Place) {
  const { t } = useTranslation()
  const prefs = useDateFormatPrefs()
  const shape = useShape()
  const { pace, free, reserved, currency, periodEnd } = state
  return (
    <>
      <Eyebrow spaceName={spaceName} testID="home-hero-label">
        {t('dashboard.perDayUntil', { date: formatDate(periodEnd, 'dayMonth', prefs) })}
      </Eyebrow>
      <Money
        testID="home-hero-pace"
        amount={pace}
        currency={currency}
        size={shape.pace}
        heroSplit
        fit
      />
      <Row flexWrap="wrap" alignItems="baseline" columnGap="$sm">
        <AppText size={shape.free} color="$textSecondary">
          {t('dashboard.leftInTotal')}
        </AppText>
        <Money
          testID="home-hero-free"
          amount={free}
          currency={currency}
          size="$moneyS"
          tone="muted"
        />
      </Row>
      {reserved > 0 && (
        <AppText testID="home-hero-reserve" size="$bodyS" color="$textSecondary">
          {t('dashboard.reserveNote')}
        </AppText>
      )}
    </>
  )
}

function Over({ state, spaceName }: { state: Of<'over'> } & Place) {
  const { t } = useTranslation()
  const shape = useShape()
  const { reason, amount, currency } = state
  const sum = (size: '$moneyL' | '$moneyM') => (
    <Money
      testID="home-hero-over-amount"
      amount={amount}
      currency={currency}
      size={size}
      tone={reason === 'limit' ? 'expense' : undefined}
      fit
    />
  )
  return (
    <>
      {spaceName !== null && (
        <AppText size={shape.eyebrow} color="$textSecondary">
          {t('dashboard.spaceQuoted', { space: spaceName })}
        </AppText>
      )}
      <AppText size={shape.title} family="$heading">
        {t(reason === 'limit' ? 'dashboard.overLimitBy' : 'dashboard.noFreeLeft')}
      </AppText>
      {reason === 'limit' ? (
        sum('$moneyL')
      ) : (
        <Row flexWrap="wrap" alignItems="baseline" columnGap="$sm">
          {sum('$moneyM')}
          <AppText size="$bodyS" color="$textSecondary">
            {t('dashboard.setAsideForMandatory')}
          </AppText>
        </Row>
      )}
    </>
  )
}

function Empty({ state, spaceName }: { state: Of<'empty'> } & Place) {
  const { t } = useTranslation()
  return (
    <>
      <Eyebrow spaceName={spaceName}>{t('dashboard.heroEmptyEyebrow')}</Eyebrow>
      <AppText testID="home-hero-empty-title" size={useShape().title} family="$heading">
        {t(HERO_EMPTY_TITLE_KEY[state.missing])}
      </AppText>
      <AppText size="$bodyS" color="$textSecondary">
        {t('dashboard.heroEmptyBody')}
      </AppText>
    </>
  )
}

function Actions({ shared, ask }: { shared: boolean; ask: boolean }) {
  const { t } = useTranslation()
  const density = useShape().buttonDensity
  if (!shared && !ask) return null
  return (
    <Row flexWrap="wrap" gap="$sm" paddingTop="$sm">
      {ask && <AskButton testID="home-can-i-spend" density={density} />}
      {shared && (
        <Button
          testID="space-contribute"
          variant="outline"
          density={density}
          onPress={openContribute}
        >
          {t('space.contribute')}
        </Button>
      )}
    </Row>
  )
}
