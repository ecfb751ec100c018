import { type ReactNode, useMemo } from 'react'
import { isIntactTransaction, splitIntact } from '@/data/money/intact'
import type { TransactionRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { useOverwriteNotices } from '@/shell/navigation/useOverwriteNotices'
import { FabSpacer } from '@/shell/tabs/Fab'
import { AppText } from '@/ui'
import { Box } from '@/ui/layer'
import { DayRow } from '@/ui/lists/DayList'
import { LongTabScroll } from '@/ui/page/LongTabScroll'
import { DockSpacer } from '@/ui/page/scroll'
import type { SpaceView } from '@/ui/scope/useSpaceView'
import { ExcludedRowsNote } from '@/ui/states/ExcludedRowsNote'
import { borderWidth } from '@/ui/theme/tokens'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { WebDense } from '@/ui/theme/wide'
import { ActivityHeader } from './ActivityHeader'
import { activityView } from './activityView'
import { DayTitle } from './DayTitle'
import { EMPTY_FILTER } from './filter'
import { groupByDay } from './groups'
import { searchFields } from './rowText'
import { TransactionRow } from './TransactionRow'
import { TransactionTableHeader, TransactionTableRow } from './TransactionTableRow'
import { TxFilterBar, TxFilterEmpty } from './TxFilterBar'
import type { Activity } from './useActivity'
import { useRowSources } from './useRowSources'
import type { SummaryPeriodState } from './useSummaryPeriod'
import type { TxFilterState } from './useTxFilter'

/** The transactions of a period, day by day, under its summary and the filter. */
export function ActivityList({
  view,
  activity,
  whole = NOTHING_YET,
  period,
  filter: { filter, change },
}: {
  view: SpaceView
  activity: Activity
  /** All of the scope's transactions, once they are read. */
  whole: readonly TransactionRecord[] | undefined
  period: SummaryPeriodState
  filter: TxFilterState
}) {
  const wide = useWideWeb()
  const { range, transactions, accounts, categories, currency } = activity
  const sources = useRowSources(view.space, accounts, categories)
  const overwrites = useOverwriteNotices(whole)
  const groups = useMemo(() => groupByDay(transactions.filter(isIntactTransaction)), [transactions])
  const { days, summary, found } = useMemo(
    () => activityView(groups, filter, (tx) => searchFields(tx, sources), currency),
    [groups, filter, sources, currency],
  )
  const firstDay = days[0]
  const lastRow = days.at(-1)?.transactions.at(-1)

  const filterBar = <TxFilterBar filter={filter} found={found} onChange={change} />
  const notes = <ListNotes whole={whole} overwritten={overwrites.summary ? overwrites.count : 0} />
  return (
    <WebDense on={wide}>
      <LongTabScroll
        sections={days.map((day) => ({ ...day, data: day.transactions }))}
        ListHeaderComponent={
          <Box gap="$lg" paddingBottom={wide ? 0 : '$lg'}>
            <ActivityHeader
              view={view}
              range={range}
              period={period}
              summary={summary}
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
          <CardPart top={!wide && section.dayKey === firstDay?.dayKey}>
            <DayTitle day={section} total={section.total} currency={currency} />
          </CardPart>
        )}
        renderItem={({ item, index }) => {
          const row = { tx: item, sources, overwritten: overwrites.ids.has(item.id) }
          return (
            <CardPart bottom={item === lastRow}>
              {wide ? (
                <TransactionTableRow {...row} />
              ) : (
                <DayRow first={index === 0}>
                  <TransactionRow {...row} />
                </DayRow>
              )}
            </CardPart>
          )
        }}
        ListEmptyComponent={
          <CardPart top={!wide} bottom>
            {found === null ? (
              <EmptyPeriod />
            ) : (
              <TxFilterEmpty onReset={() => change(EMPTY_FILTER)} />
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
}

const NOTHING_YET: readonly TransactionRecord[] = []

/** A piece of the card that the list forms: its rows come and go as they are scrolled. */
function CardPart({
  top = false,
  bottom = false,
  children,
}: {
  top?: boolean
  bottom?: boolean
  children: ReactNode
}) {
  const radius = useWideWeb() ? '$control' : '$card'
  return (
    <Box
      bg="$surface"
      overflow="hidden"
      {...(top && { borderTopLeftRadius: radius, borderTopRightRadius: radius })}
      {...(bottom && { borderBottomLeftRadius: radius, borderBottomRightRadius: radius })}
    >
      {children}
    </Box>
  )
}

/** The upper end of the card in the wide layout, which holds the filter. */
function TableTop({ toolbar, children }: { toolbar: ReactNode; children: ReactNode }) {
  return (
    <CardPart top>
      <Box
        testID="tx-list-toolbar"
        p="$md"
        borderBottomWidth={borderWidth.hairline}
        borderBottomColor="$hairline"
      >
        {toolbar}
      </Box>
      {children}
    </CardPart>
  )
}

/** What the list can't show of the scope's transactions. */
function ListNotes({
  whole,
  overwritten,
}: {
  whole: readonly TransactionRecord[]
  overwritten: number
}) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const broken = useMemo(() => splitIntact(whole, isIntactTransaction).broken, [whole])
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

function EmptyPeriod() {
  const { t } = useTranslation()
  return (
    <AppText testID="tx-period-empty" color="$textSecondary" textAlign="center" py="$xxl">
      {t('tx.summary.emptyPeriod')}
    </AppText>
  )
}
