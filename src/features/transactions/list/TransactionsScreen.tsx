import { useMemo } from 'react'
import { summaryRange } from '@/core'
import { localDayOf, useDateFormatPrefs, useToday, useTranslation } from '@/i18n'
import { AppText } from '@/ui'
import { Box } from '@/ui/layer'
import { ListCardSkeleton } from '@/ui/lists/ListCardSkeleton'
import { ScopeScreen } from '@/ui/scope/ScopeScreen'
import { useSpaceView } from '@/ui/scope/useSpaceView'
import { ActivityList } from './ActivityList'
import { useActivity } from './useActivity'
import { useSummaryPeriod } from './useSummaryPeriod'
import { useTxFilter } from './useTxFilter'

/** The activity tab: what the active scope spent and received in a period, day by day. */
export function TransactionsScreen() {
  const { t } = useTranslation()
  const view = useSpaceView()
  const [filter, changeFilter] = useTxFilter(view.scope)
  const [{ kind, offset }, steps] = useSummaryPeriod()
  const { weekStart } = useDateFormatPrefs()
  const today = useToday()
  const range = useMemo(
    () => summaryRange(kind, localDayOf(today), offset, weekStart),
    [kind, today, offset, weekStart],
  )
  const { load, whole } = useActivity(view.scope, range)
  const unused = load.status === 'ready' && load.value.unused
  return (
    <ScopeScreen
      name="tx"
      view={view}
      load={load}
      skeleton={<ListCardSkeleton rows={8} />}
      ownScroll={!unused}
    >
      {(activity) =>
        unused ? (
          <Box alignItems="center" py="$xxxxl">
            <AppText color="$textSecondary">{t('dashboard.noTransactions')}</AppText>
          </Box>
        ) : (
          <ActivityList
            {...activity}
            whole={whole}
            range={range}
            scope={view.scope}
            space={view.space}
            filter={filter}
            onFilter={changeFilter}
            steps={steps}
          />
        )
      }
    </ScopeScreen>
  )
}
