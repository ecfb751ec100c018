import { Redirect, useLocalSearchParams } from 'expo-router'
import { useState } from 'react'
import { contributionOf } from '@/core'
import { transactionsQuery } from '@/data/access/transactions'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { TransactionRecord } from '@/data/schema/records'
import { contributionPath } from '@/shell/navigation/space'
import { OverlayGone, OverlayState } from '@/shell/pages/OverlayState'
import { TransactionForm } from './TransactionForm'

/** The form for a transaction of the active scope. */
export function EditTransactionScreen() {
  const { id } = useLocalSearchParams<{ id: string }>()
  const load = useScopedQuery(transactionsQuery.one, id)
  const [opened, setOpened] = useState<TransactionRecord | null>(null)
  // Deleted or moved from here, the row is gone before the form has closed.
  const [removing, setRemoving] = useState(false)
  // What an earlier visit has left may be out of date, and the form would write it back.
  const isCurrent = load.status === 'ready' && !load.refreshing
  const [row = null] = isCurrent ? load.value : []
  if (row && row.id !== opened?.id) setOpened(row)
  const contribution = row && contributionOf(row)
  // Changed alone, one half would no longer agree with the other.
  if (contribution) return <Redirect href={contributionPath(contribution, row.userId)} />
  if (opened?.id === id && (row || !isCurrent || removing)) {
    return <TransactionForm key={id} initial={opened} onRemove={() => setRemoving(true)} />
  }
  if (load.status !== 'ready') return <OverlayState state={load} />
  return load.refreshing ? null : <OverlayGone />
}
