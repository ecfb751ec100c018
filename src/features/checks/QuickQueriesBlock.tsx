import type { Load } from '@/data/live/load'
import { useTranslation } from '@/i18n'
import { openQuickQueries } from '@/shell/navigation/quick'
import { Card, SectionHeader } from '@/ui'
import { chunkRows } from '@/ui/choices/categoryGrid'
import { Box, Row } from '@/ui/layer'
import { MissingPart } from '@/ui/lists/MissingPart'
import { useRowStacked } from '@/ui/theme/useRowStacked'
import { AnswersNote } from './AnswersNote'
import { QuickQueryCard } from './QuickQueryCard'
import { longestNumber, type QuickQueryItem } from './quickAnswers'

const SHOWN = 4

/** What a card needs for a number of so many characters, which would else break in its middle. */
const widthFor = (characters: number) => 48 + 7.5 * characters

/** The home tab's card of saved checks, absent while there is none to show. */
export function QuickQueriesBlock({
  checks,
  noted,
}: {
  checks: Load<readonly QuickQueryItem[]>
  /** Whether the screen has said already what their budget leaves out. */
  noted: boolean
}) {
  if (checks.status === 'ready') return <FirstChecks items={checks.value} noted={noted} />
  return <MissingPart load={checks} />
}

/** The first few checks, two in a row where there is room for it; the rest are on their own tab. */
export function FirstChecks({
  items,
  noted = false,
}: {
  items: readonly QuickQueryItem[]
  noted?: boolean
}) {
  const { t, locale } = useTranslation()
  const perRow = useRowStacked() ? 1 : 2
  if (items.length === 0) return null
  const first = items.slice(0, SHOWN)
  const width = widthFor(Math.max(...first.map((item) => longestNumber(item, locale))))
  const cell = { flexGrow: 1, flexShrink: 1, flexBasis: width } as const
  return (
    <Card gap="$md">
      <SectionHeader
        title={t('quick.title')}
        action={{
          label: t('quick.viewAll'),
          testID: 'quick-view-all',
          onPress: openQuickQueries,
        }}
      />
      <Box gap="$sm">
        {chunkRows(first, perRow).map((row) => (
          <Row key={row[0]?.query.id} flexWrap="wrap" gap="$sm">
            {row.map((item) => (
              <Box key={item.query.id} {...cell}>
                <QuickQueryCard item={item} tone="well" onPress={openQuickQueries} />
              </Box>
            ))}
            {/* Keeps a last check alone as wide as those above. */}
            {row.length < perRow && <Box {...cell} />}
          </Row>
        ))}
      </Box>
      {!noted && <AnswersNote items={first} />}
    </Card>
  )
}
