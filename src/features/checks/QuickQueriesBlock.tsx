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
import type { QuickQueryItem } from './quickAnswers'

const SHOWN = 4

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

/** The first few checks, two in a row unless text is large; the rest are on their own tab. */
export function FirstChecks({
  items,
  noted = false,
}: {
  items: readonly QuickQueryItem[]
  noted?: boolean
}) {
  const { t } = useTranslation()
  const perRow = useRowStacked() ? 1 : 2
  if (items.length === 0) return null
  const first = items.slice(0, SHOWN)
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
          <Row key={row[0]?.query.id} gap="$sm">
            {row.map((item) => (
              <Box key={item.query.id} flex={1}>
                <QuickQueryCard item={item} tone="well" onPress={openQuickQueries} />
              </Box>
            ))}
            {/* Keeps a last check alone as wide as those above. */}
            {row.length < perRow && <Box flex={1} />}
          </Row>
        ))}
      </Box>
      {!noted && <AnswersNote items={first} />}
    </Card>
  )
}
