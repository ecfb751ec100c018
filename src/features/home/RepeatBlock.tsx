import { recurringQuery } from '@/data/access/recurring'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { blockedIndex, recurringHealth } from '@/data/recurring/health'
import type { CategoryRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { localDayOf, useDateFormatPrefs, useToday, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { openRecurring, openRecurringList } from '@/shell/navigation/recurring'
import { AppText, Card, ListRow, Money, QueryState, SectionHeader } from '@/ui'
import { Box } from '@/ui/layer'
import { toneOf } from '../recurring/model'
import { nextRunText } from '../recurring/rowText'
import { nextRepeats } from './nextRepeats'

/** What repeats next, and whether it posts by itself. */
export function RepeatBlock({
  scope,
  categories,
}: {
  scope: Scope
  categories: readonly CategoryRecord[]
}) {
  const { t, locale } = useTranslation()
  const today = useToday()
  const prefs = useDateFormatPrefs()
  const health = useStore(recurringHealth)
  const load = useScopedQuery(recurringQuery.list, scope)
  if (load.status === 'loading') return null
  if (load.status !== 'ready') {
    return (
      <Card>
        <QueryState state={load} />
      </Card>
    )
  }

  const rows = nextRepeats(load.value, categories, blockedIndex(health), {
    today: localDayOf(today),
    locale,
    t,
  })
  if (rows.length === 0) return null
  return (
    <Card gap="$sm">
      <SectionHeader
        title={t('recurring.title')}
        action={{
          label: t('recurring.viewAll'),
          testID: 'recurring-view-all',
          onPress: openRecurringList,
        }}
      />
      {health?.completed === false && (
        <AppText testID="recurring-check-incomplete" size="$bodyS" color="$textSecondary">
          {t('recurring.checkIncomplete')}
        </AppText>
      )}
      <Box>
        {rows.map(({ template: { id, type, amount, currency }, state, shownDate }) => (
          <ListRow
            key={id}
            testID={`repeat-row-${id}`}
            title={nextRunText(shownDate, today, prefs)}
            right={<Money amount={amount} currency={currency} tone={toneOf(type)} />}
            onPress={() => openRecurring(id)}
          >
            <AppText
              testID={`recurring-state-${id}`}
              size="$bodyS"
              color={state.warning ? '$warningText' : '$textTertiary'}
            >
              {t(state.text)}
            </AppText>
          </ListRow>
        ))}
      </Box>
    </Card>
  )
}
