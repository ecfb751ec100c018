import { useMemo } from 'react'
import type { AccountName } from '@/data/access/accounts'
import type { CategoryRecord, SpaceRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { useOverwriteNotices } from '@/shell/navigation/useOverwriteNotices'
import { AppText, Card, SectionHeader } from '@/ui'
import { Box } from '@/ui/layer'
import { DayList, DayRow } from '@/ui/lists/DayList'
import { Table } from '@/ui/lists/Table'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { DayTitle } from '../transactions/list/DayTitle'
import type { TransactionDayGroup } from '../transactions/list/groups'
import { TransactionRow } from '../transactions/list/TransactionRow'
import {
  TransactionTableHeader,
  TransactionTableRow,
} from '../transactions/list/TransactionTableRow'
import { useRowSources } from '../transactions/list/useRowSources'

/** The newest transactions of the open budget, by days. */
export function RecentTransactions({
  days,
  space,
  accounts,
  categories,
}: {
  days: readonly TransactionDayGroup[]
  space: SpaceRecord | null
  accounts: readonly AccountName[]
  categories: readonly CategoryRecord[]
}) {
  const { t } = useTranslation()
  const wide = useWideWeb()
  const sources = useRowSources(space, accounts, categories)
  const shown = useMemo(() => days.flatMap(({ transactions }) => transactions), [days])
  const overwrites = useOverwriteNotices(shown)
  const header = <SectionHeader title={t('dashboard.recent')} />
  if (days.length === 0) {
    return (
      <Card gap="$sm">
        {header}
        <AppText color="$textSecondary">{t('dashboard.noTransactions')}</AppText>
      </Card>
    )
  }
  const list = days.map((day) => (
    <Box key={day.dayKey}>
      <DayTitle date={day.date} />
      {day.transactions.map((tx, index) => {
        const row = { tx, sources, overwritten: overwrites.ids.has(tx.id) }
        return wide ? (
          <TransactionTableRow key={tx.id} {...row} />
        ) : (
          <DayRow key={tx.id} first={index === 0}>
            <TransactionRow {...row} />
          </DayRow>
        )
      })}
    </Box>
  ))
  return (
    <Box gap="$sm">
      {header}
      {wide ? (
        <Table>
          <TransactionTableHeader />
          {list}
        </Table>
      ) : (
        <DayList>{list}</DayList>
      )}
    </Box>
  )
}
