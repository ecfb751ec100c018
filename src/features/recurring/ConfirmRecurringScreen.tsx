import { useLocalSearchParams } from 'expo-router'
import { isCivilDay } from '@/core'
import { recurringQuery } from '@/data/access/recurring'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { PlaceholderScreen } from '@/shell/pages/PlaceholderScreen'
import { NotFoundState, QueryState } from '@/ui'
import { TransactionForm } from '../transactions/form/TransactionForm'

/** Records one due day of a reminder, as the user confirms or corrects it. */
export function ConfirmRecurringScreen() {
  const { id, day = '' } = useLocalSearchParams<{ id: string; day: string }>()
  const load = useScopedQuery(() => recurringQuery.list())
  if (load.status !== 'ready') return <QueryState state={load} entryHint />
  const template = load.value.find((row) => row.id === id)
  if (!template || !isCivilDay(day)) return <NotFoundState />
  // Contributions are still to get a form.
  if (template.type === 'contribution') return <PlaceholderScreen />
  return <TransactionForm occurrence={{ template, day }} />
}
