import type { ReactNode } from 'react'
import { formatDate, useDateFormatPrefs, useTranslation } from '@/i18n'
import { openContribute } from '@/shell/navigation/space'
import { AppText, Button, Card, Money } from '@/ui'
import { Box, Row } from '@/ui/layer'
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
  switch (state.kind) {
    case 'pace':
      return <Pace state={state} spaceName={spaceName} />
    case 'over':
      return <Over state={state} spaceName={spaceName} />
    case 'empty':
      return <Empty state={state} spaceName={spaceName} />
  }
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
    <Card tone="hero" testID="home-hero" {...shape.frame}>
      <Summary>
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
      </Summary>
      <Actions shared={spaceName !== null} ask />
    </Card>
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
    <Card tone="hero" testID={`home-hero-over-${reason}`} {...shape.frame}>
      <Summary>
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
      </Summary>
      <Actions shared={spaceName !== null} ask />
    </Card>
  )
}

function Empty({ state, spaceName }: { state: Of<'empty'> } & Place) {
  const { t } = useTranslation()
  const shape = useShape()
  const tone = useWideWeb() ? 'surface' : 'hero'
  return (
    <Card tone={tone} testID="home-hero-empty" {...shape.frame}>
      <Summary>
        <Eyebrow spaceName={spaceName}>{t('dashboard.heroEmptyEyebrow')}</Eyebrow>
        <AppText testID="home-hero-empty-title" size={shape.title} family="$heading">
          {t(HERO_EMPTY_TITLE_KEY[state.missing])}
        </AppText>
        <AppText size="$bodyS" color="$textSecondary">
          {t('dashboard.heroEmptyBody')}
        </AppText>
      </Summary>
      <Actions shared={spaceName !== null} />
    </Card>
  )
}

/** Read out in one go. */
const Summary = ({ children }: { children: ReactNode }) => (
  <Box testID="home-hero-summary" accessible gap="$xs">
    {children}
  </Box>
)

function Actions({ shared, ask = false }: { shared: boolean; ask?: boolean }) {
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
