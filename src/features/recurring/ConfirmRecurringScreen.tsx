import { useLocalSearchParams } from 'expo-router'
import { isCivilDay } from '@/core'
import { recurringQuery } from '@/data/access/recurring'
import { mySpaceQuery, spaceAccountsQuery } from '@/data/access/spaces'
import { all } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { OverlayGone, OverlayState } from '@/shell/pages/OverlayState'
import { ContributionForm } from '../spaces/contribution/ContributionForm'
import { TransactionForm } from '../transactions/form/TransactionForm'
import { groupOf } from './model'

/** Records one due day of a reminder, as the user confirms or corrects it. */
export function ConfirmRecurringScreen() {
  const { id, day = '' } = useLocalSearchParams<{ id: string; day: string }>()
  const load = all(
    useScopedQuery(recurringQuery.list),
    useScopedQuery(mySpaceQuery),
    useScopedQuery(spaceAccountsQuery),
  )
  if (load.status !== 'ready') return <OverlayState state={load} entryHint />
  const [templates, spaces, spaceAccounts] = load.value
  const template = templates.find((row) => row.id === id)
  if (!template || !isCivilDay(day)) return <OverlayGone />
  const occurrence = { template, day }
  if (groupOf(template.type) !== 'contribution') return <TransactionForm occurrence={occurrence} />

  const target = spaceAccounts.find((account) => account.id === template.targetAccountId)
  const space = spaces.find((row) => row.id === target?.spaceId)
  return space ? <ContributionForm space={space} occurrence={occurrence} /> : <OverlayGone />
}
