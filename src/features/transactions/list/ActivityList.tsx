import { memo, useDeferredValue, useMemo } from 'react'
import type { SummaryRange } from '@/core'
import type { NotReady } from '@/data/live/load'
import { isIntactTransaction, splitTransactions } from '@/data/money/intact'
import type { SpaceRecord, TransactionRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import type { OverwriteView } from '@/data/signals/overwriteNotices'
import { useTranslation } from '@/i18n'
import { useOverwriteNotices } from '@/shell/navigation/useOverwriteNotices'
import { FabSpacer } from '@/shell/tabs/Fab'
import { AppText } from '@/ui'
import { Box } from '@/ui/layer'
import { ListCardSkeleton } from '@/ui/lists/ListCardSkeleton'
import { LongTabScroll } from '@/ui/page/LongTabScroll'
import { DockSpacer } from '@/ui/page/scroll'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { QueryState } from '@/ui/states/QueryState'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { WebDense } from '@/ui/theme/wide'
import { ActivityHeader } from './ActivityHeader'
import { type ActivityView, activityView } from './activityView'
import { EMPTY_FILTER, type TxFilter } from './filter'
import { groupByDay } from './groups'
import { CardPart, ListedDay, ListedRow, TableTop } from './ListCard'
import { type RowSources, searchFields } from './rowText'
import { TransactionTableHeader } from './TransactionTableRow'
import { TxFilterBar, TxFilterEmpty } from './TxFilterBar'
import type { Activity } from './useActivity'
import { useRowSources } from './useRowSources'
import type { PeriodSteps } from './useSummaryPeriod'

type Shown = Pick<Activity, 'currency'> & {
  scope: Scope
  /** The chosen period, whose transactions may still be on their way. */
  range: SummaryRange
  /** The period whose transactions are shown. */
  periodShown: SummaryRange
  steps: PeriodSteps
  filter: TxFilter
  onFilter: (part: Partial<TxFilter>) => void
}

/** The transactions of a period, day by day, under its summary and the filter. */
export function ActivityList({
  period,
  periodShown,
  space,
  accounts,
  categories,
  whole = NOTHING_YET,
  ...shown
}: Shown &
  Pick<Activity, 'period' | 'accounts' | 'categories'> & {
    space: SpaceRecord | null
    /** All of the scope's transactions, once they are read. */
    whole: readonly TransactionRecord[] | undefined
  }) {
  const drawn = useDrawable(shown.scope, { period, periodShown })
  // Counting them can wait until the period is drawn.
  const counted = useDeferredValue(whole, NOTHING_YET)
  return (
    <DrawnList
      {...shown}
      periodShown={drawn.periodShown}
      transactions={drawn.period.status === 'ready' ? drawn.period.value : NOTHING_YET}
      waiting={drawn.period.status === 'ready' ? null : drawn.period}
      sources={useRowSources(space, accounts, categories)}
      overwrites={useOverwriteNotices(counted)}
      broken={splitTransactions(counted).broken.length}
    />
  )
}

type DrawnPeriod = Pick<Activity, 'period' | 'periodShown'>

/**
 * The period to draw now. Rows that arrive are drawn in one go, and nobody is heard meanwhile,
 * unless that is deferred: then the former ones stay a little. Those of another budget don't.
 */
function useDrawable(scope: Scope, { period, periodShown }: DrawnPeriod): DrawnPeriod {
  const deferred = { period: useDeferredValue(period), periodShown: useDeferredValue(periodShown) }
  return useDeferredValue(scope) === scope ? deferred : { period, periodShown }
}

/** The list itself. Reading something anew leaves it alone as long as nothing has changed. */
const DrawnList = memo(function DrawnList({
  scope,
  range,
  periodShown,
  steps,
  transactions,
  waiting,
  currency,
  filter,
  onFilter,
  sources,
  overwrites,
  broken,
}: Shown & {
  transactions: readonly TransactionRecord[]
  /** Why the transactions aren't there yet. */
  waiting: NotReady | null
  sources: RowSources
  overwrites: OverwriteView
  /** How many of the scope's transactions are damaged. */
  broken: number
}) {
  const wide = useWideWeb()
  const groups = useMemo(() => groupByDay(transactions.filter(isIntactTransaction)), [transactions])
  // What is typed shows at once, and what it finds as soon as there is time.
  const applied = useDeferredValue(filter)
  const view = useMemo(
    () => activityView(groups, applied, (tx) => searchFields(tx, sources), currency),
    [groups, applied, sources, currency],
  )
  const { days, summary, found } = waiting ? UNKNOWN : view
  const firstDay = days[0]
  const lastRow = days.at(-1)?.transactions.at(-1)

  const filterBar = <TxFilterBar filter={filter} found={found} onChange={onFilter} />
  const notes = (
    <ListNotes broken={broken} overwritten={overwrites.summary ? overwrites.count : 0} />
  )
  return (
    <WebDense on={wide}>
      <LongTabScroll
        testID={wide ? 'tx-wide-parts' : undefined}
        // Without a key of its own, a new first day would have all others drawn anew.
        sections={days.map((day) => ({ ...day, key: day.dayKey, data: day.transactions }))}
        ListHeaderComponent={
          <Box gap="$lg" paddingBottom={wide ? 0 : '$lg'}>
            <ActivityHeader
              scope={scope}
              range={range}
              steps={steps}
              summary={summary}
              outdated={periodShown !== range}
              currency={currency}
            />
            {wide ? (
              <TableTop toolbar={filterBar}>
                {notes}
                {firstDay && <TransactionTableHeader />}
              </TableTop>
            ) : (
              <>
                {filterBar}
                {notes}
              </>
            )}
          </Box>
        }
        renderSectionHeader={({ section }) => (
          <ListedDay
            first={section.dayKey === firstDay?.dayKey}
            date={section.date}
            total={section.total}
            currency={currency}
          />
        )}
        renderItem={({ item, index }) => (
          <ListedRow
            tx={item}
            sources={sources}
            overwritten={overwrites.ids.has(item.id)}
            first={index === 0}
            last={item === lastRow}
          />
        )}
        ListEmptyComponent={
          <CardPart top={!wide} bottom>
            {waiting ? (
              <PeriodWait state={waiting} />
            ) : found === null ? (
              <EmptyPeriod />
            ) : (
              <TxFilterEmpty onReset={() => onFilter(EMPTY_FILTER)} />
            )}
          </CardPart>
        }
        ListFooterComponent={
          <>
            <FabSpacer />
            <DockSpacer />
          </>
        }
      />
    </WebDense>
  )
})

const NOTHING_YET: readonly TransactionRecord[] = []
const UNKNOWN: ActivityView = { days: [], summary: null, found: null }

/** What the list can't show of the scope's transactions. */
function ListNotes({ broken, overwritten }: { broken: number; overwritten: number }) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  if (broken === 0 && overwritten === 0) return null
  return (
    <Box testID="tx-list-notes" gap="$sm" p={wide ? '$md' : 0}>
      <ExcludedRowsNote count={broken} />
      {overwritten > 0 && (
        <AppText testID="tx-overwritten-summary" size="$bodyS" color="$warningText">
          {t('tx.overwrittenMany', { count: overwritten })}
        </AppText>
      )}
    </Box>
  )
}

/** In place of a period's transactions. */
function PeriodWait({ state }: { state: NotReady }) {
  return state.status === 'loading' ? <ListCardSkeleton rows={8} /> : <QueryState state={state} />
}

function EmptyPeriod() {
  const { t } = useTranslation()
  return (
    <AppText testID="tx-period-empty" color="$textSecondary" textAlign="center" py="$xxl">
      {t('tx.summary.emptyPeriod')}
    </AppText>
  )
}
