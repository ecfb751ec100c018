/*
 * Shows the components that present data without asking for input: the hero card, rows with
 * amounts, notices, progress bars, and the states of a query that is loading, has failed or found
 * nothing. All values are fixed here, so no database or network is involved. Presses go to a
 * handler that does nothing, since only the look of the rows and buttons matters.
 */
import { appNow } from '@/i18n'
import { Box } from '@/ui/layer'
import { Card } from '@/ui/lists/Card'
import { ListRow } from '@/ui/lists/ListRow'
import { SectionHeader } from '@/ui/page/headers'
import { Notice } from '@/ui/states/Notice'
import { ProgressBar } from '@/ui/states/ProgressBar'
import { NotFoundState, QueryState } from '@/ui/states/QueryState'
import { SkeletonBlock, SkeletonControl, SkeletonText } from '@/ui/states/skeletons'
import { AppText } from '@/ui/text/AppText'
import { Money, type MoneyProps } from '@/ui/text/Money'
import type { Section } from '../Gallery'

const nothing = () => {}

/**
 * One amount for each way Money is used: the three signed types, a zero, a planned amount without
 * a sign, and one in a foreign currency that also carries its value in the main currency. The
 * title serves as row title, React key and end of two testIDs, so "Income" gives "row-Income" and
 * "money-Income"; it must stay unique.
 */
const AMOUNTS: readonly [string, MoneyProps][] = [
  ['Expense', { amount: 950, currency: 'USD', type: 'expense', signed: true }],
  ['Income', { amount: 245_000, currency: 'USD', type: 'income', signed: true }],
  ['Transfer', { amount: 50_000, currency: 'EUR', type: 'transfer', signed: true }],
  ['Nothing', { amount: 0, currency: 'USD', type: 'expense', signed: true }],
  ['Planned', { amount: 12_000, currency: 'RSD', tone: 'planned' }],
  [
    'Abroad',
    {
      amount: 1_234_567,
      currency: 'RSD',
      type: 'expense',
      signed: true,
      amountMain: 11_420,
      mainCurrency: 'USD',
    },
  ],
]

const FREE = 'Free until 31 May'
/**
 * Has to agree by hand with the 0.62 given to the hero's progress bar; neither is computed from
 * the other.
 */
const SPENT = '62 % of the limit is spent'
/**
 * Read once when the module loads, so the loading state keeps one starting moment. Read during
 * render, it would move forward with every render.
 */
const SINCE = appNow().getTime()

/**
 * Progress is a share of one: 0.3 is 30 %, and 1.7 lies past the end on purpose, to show a bar
 * whose limit is exceeded. The failed state gets a real Error and a retry handler, because that is
 * the shape it is drawn from.
 */
export const display: readonly Section[] = [
  {
    name: 'hero',
    content: (
      <Card tone="hero" gap="$sm">
        <AppText size="$label" color="$textSecondary">
          {FREE}
        </AppText>
        <Money amount={12_345_678} currency="USD" size="$moneyHero" heroSplit fit testID="free" />
        <ProgressBar value={0.62} testID="hero-share" />
        <AppText size="$bodyS" color="$textSecondary">
          {SPENT}
        </AppText>
      </Card>
    ),
  },
  {
    name: 'rows',
    content: (
      <Box gap="$sm">
        <SectionHeader
          title="Recent"
          action={{ label: 'Show all', onPress: nothing, testID: 'show-all' }}
        />
        <Card py="$xs">
          {AMOUNTS.map(([title, money]) => (
            <ListRow
              key={title}
              title={title}
              subtitle="Groceries, 17 May"
              right={<Money {...money} align="end" testID={`money-${title}`} />}
              onPress={nothing}
              testID={`row-${title}`}
            />
          ))}
        </Card>
      </Box>
    ),
  },
  {
    name: 'notices',
    content: (
      <Box gap="$sm">
        <Notice tone="warning" text="The rate is three days old; the amount is an estimate." />
        <Notice tone="danger" text="The limit of this category is used up." />
        <Notice tone="neutral" text="Changes are saved on this device." />
        <ProgressBar value={0.3} />
        <ProgressBar value={0.9} tone="warning" />
        <ProgressBar value={1.7} tone="danger" />
      </Box>
    ),
  },
  {
    name: 'states',
    content: (
      <Box gap="$md">
        <Card>
          <QueryState state={{ status: 'loading', since: SINCE }} />
        </Card>
        <Card>
          <QueryState state={{ status: 'failed', error: new Error('disk'), retry: nothing }} />
        </Card>
        <Card>
          <NotFoundState />
        </Card>
        <Card>
          <SkeletonBlock>
            <SkeletonText size="$label" width="30%" />
            <SkeletonText size="$moneyL" />
            <SkeletonControl height="$touch" width="100%" />
          </SkeletonBlock>
        </Card>
      </Box>
    ),
  },
]
