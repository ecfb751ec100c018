import { useLocalSearchParams } from 'expo-router'
import { useState } from 'react'
import { recurringQuery } from '@/data/access/recurring'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { RecurringTransactionRecord } from '@/data/schema/records'
import { OverlayGone, OverlayState } from '@/shell/pages/OverlayState'
import { RecurringForm } from './RecurringForm'

/** Opens a recurring item of the active scope. */
export function EditRecurringScreen() {
  const { id } = useLocalSearchParams<{ id: string }>()
  const load = useScopedQuery(recurringQuery.list)
  // Once deleted here, it stays in sight until the screen has closed.
  const [deleted, setDeleted] = useState<RecurringTransactionRecord | null>(null)
  if (load.status !== 'ready') return <OverlayState state={load} />
  const template = load.value.find((row) => row.id === id) ?? deleted
  if (!template) return <OverlayGone />
  return <RecurringForm key={id} template={template} onDelete={() => setDeleted(template)} />
}
