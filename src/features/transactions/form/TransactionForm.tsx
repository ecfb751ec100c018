import { useState } from 'react'
import type { CivilDay } from '@/core'
import { accountsQuery } from '@/data/access/accounts'
import { useHeld } from '@/data/live/held'
import { all, leftOutOf } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { useMainCurrency } from '@/data/rates/useMainCurrency'
import type { RecurringTransactionRecord, TransactionRecord } from '@/data/schema/records'
import { useCategories } from '@/data/seeding/useCategories'
import { useTranslation } from '@/i18n'
import { InOverlay, OverlayState } from '@/shell/pages/OverlayState'
import { AppText } from '@/ui'
import { Centred } from '@/ui/states/QueryState'
import { EntryScreen } from './EntryScreen'
import { editOf, type Subject } from './entry'
import { useFormScope } from './useFormScope'

/** One due occurrence of a template for an expense or an income. */
type Occurrence = { template: RecurringTransactionRecord; day: CivilDay }

/**
 * Records an expense, an income or a transfer. With `initial` it changes or deletes that
 * transaction, with `occurrence` it confirms that payment.
 */
export function TransactionForm({
  initial,
  occurrence,
  onRemove = () => {},
}: {
  initial?: TransactionRecord
  occurrence?: Occurrence
  /** Told right before `initial` is deleted, or moved to another budget. */
  onRemove?: () => void
}) {
  const { t, locale } = useTranslation()
  // Another device may change the record meanwhile; the form goes on from what it has shown.
  const [subject] = useState(() => subjectOf(initial, occurrence))
  const scope = useFormScope(subject)
  const accountsLoad = useScopedQuery(accountsQuery.list, scope.scope)
  // Without it, what was typed would go while the other budget is read.
  const load = useHeld(all(accountsLoad, useCategories(scope.scope), useMainCurrency(scope.scope)))
  if (load.status === 'no-currency') {
    return (
      <InOverlay>
        <Centred>
          <AppText testID="tx-no-currency" color="$textSecondary" textAlign="center">
            {load.unknown === undefined
              ? t('state.stuck.awaitingSync.entry')
              : t('settings.currencyUnrecognized', { code: load.unknown })}
          </AppText>
        </Centred>
      </InOverlay>
    )
  }
  if (load.status !== 'ready') return <OverlayState state={load} entryHint />
  const [accounts, categories, mainCurrency] = load.value
  const data = { accounts, categories, mainCurrency, locale }
  return (
    <EntryScreen
      subject={subject}
      data={data}
      damagedAccounts={leftOutOf(accountsLoad)}
      scope={scope}
      onRemove={onRemove}
    />
  )
}

function subjectOf(initial?: TransactionRecord, occurrence?: Occurrence): Subject {
  if (initial) return editOf(initial)
  return occurrence ? { kind: 'occurrence', ...occurrence } : { kind: 'new' }
}
