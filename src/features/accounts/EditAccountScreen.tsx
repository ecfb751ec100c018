import { useLocalSearchParams } from 'expo-router'
import { useState } from 'react'
import { accountsQuery } from '@/data/access/accounts'
import { all } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { useMainCurrencyIfAny } from '@/data/rates/useMainCurrency'
import type { AccountRecord } from '@/data/schema/records'
import { OverlayGone, OverlayState } from '@/shell/pages/OverlayState'
import { AccountForm } from './AccountForm'

/** An account of the active scope. */
export function EditAccountScreen() {
  const { id } = useLocalSearchParams<{ id: string }>()
  const load = all(useScopedQuery(accountsQuery.list), useMainCurrencyIfAny())
  // The form stays until its own deletion has closed it.
  const [deleting, setDeleting] = useState<AccountRecord | null>(null)
  if (load.status !== 'ready') return <OverlayState state={load} />

  const [accounts, mainCurrency] = load.value
  const account = accounts.find((row) => row.id === id) ?? deleting
  if (!account) return <OverlayGone />
  return (
    <AccountForm
      key={account.id}
      account={account}
      groupId={account.groupId}
      mainCurrency={mainCurrency}
      onDeleting={setDeleting}
    />
  )
}
