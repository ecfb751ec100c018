import { FirstChecks } from '@/features/checks/QuickQueriesBlock'
import { QuickQueryCard } from '@/features/checks/QuickQueryCard'
import type { QuickAnswer, QuickQueryItem } from '@/features/checks/quickAnswers'
import { QuickBlockSkeleton, QuickScreenSkeleton } from '@/features/checks/quickSkeletons'
import { HomeSkeleton } from '@/features/home/homeSkeletons'
import { VerdictCard, verdictInk } from '@/features/question/VerdictCard'
import { Box } from '@/ui/layer'
import { Table } from '@/ui/lists/Table'
import { Money } from '@/ui/text/Money'
import type { Section } from '../Gallery'

const NOW = new Date(2026, 11, 17)

const item = (
  id: string,
  label: string | null,
  [categoryName, categoryIcon]: [string, string] | [null, null],
  answer: QuickAnswer,
): QuickQueryItem => ({
  query: {
    id,
    userId: 'me',
    label,
    amount: 4500,
    currency: 'USD',
    categoryId: categoryName,
    sortOrder: 0,
    createdAt: NOW,
    updatedAt: NOW,
    deletedAt: null,
  },
  categoryName,
  categoryIcon,
  answer,
})

const answered = (verdict: 'YES' | 'YES_BUT' | 'NO', freeAfter: number | null): QuickAnswer => ({
  status: 'answered',
  verdict,
  freeAfter,
  currency: 'USD',
  otherMain: 0,
})

const ITEMS = [
  item('taxi', 'Can we take a taxi home?', ['Transport', 'car'], answered('YES', 48_500)),
  item('lunch', null, ['Cafe', 'coffee'], answered('YES_BUT', 12_030)),
  item('phone', 'New phone', [null, null], answered('NO', -23_450)),
  item('gift', null, [null, null], answered('YES', null)),
  item('gone', 'Flowers', [null, null], { status: 'category-missing' }),
]

export const quickChecks: readonly Section[] = [
  {
    name: 'verdict',
    content: (['YES', 'YES_BUT', 'NO'] as const).map((verdict) => (
      <VerdictCard key={verdict} verdict={verdict} label={verdict}>
        <Money amount={12_030} currency="USD" size="$moneyL" color={verdictInk(verdict)} />
      </VerdictCard>
    )),
  },
  {
    name: 'saved checks',
    content: (
      <Box gap="$lg">
        <FirstChecks items={ITEMS} />
        <QuickBlockSkeleton />
        {ITEMS.slice(0, 2).map((check) => (
          <QuickQueryCard key={check.query.id} item={check} />
        ))}
        <QuickScreenSkeleton />
        <Table>
          {ITEMS.map((check) => (
            <QuickQueryCard key={check.query.id} item={check} layout="row" />
          ))}
        </Table>
      </Box>
    ),
  },
  {
    name: 'home while it loads',
    content: <HomeSkeleton />,
  },
]
