import { useLocalSearchParams } from 'expo-router'
import { accountGroupsQuery } from '@/data/access/accounts'
import { all } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { useMainCurrencyIfAny } from '@/data/rates/useMainCurrency'
import { activeScope, PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { useStore } from '@/platform/store'
import { OverlayState } from '@/shell/pages/OverlayState'
import { AccountForm } from './AccountForm'
import { NoGroup } from './NoGroup'

/** A new account in the first group of its scope: the active one, unless the address names another. */
export function NewAccountScreen() {
  const { budget } = useLocalSearchParams<{ budget?: string }>()
  const open = useStore(activeScope)
  const scope = budget === undefined ? open : scopeNamed(budget)
  const load = all(useScopedQuery(accountGroupsQuery.list, scope), useMainCurrencyIfAny(scope))
  if (load.status !== 'ready') return <OverlayState state={load} />
  const [[group], mainCurrency] = load.value
  if (!group) return <NoGroup scope={scope} />
  return <AccountForm scope={scope} groupId={group.id} mainCurrency={mainCurrency} />
}

const scopeNamed = (budget: string): Scope =>
  budget === PERSONAL_SCOPE.kind ? PERSONAL_SCOPE : { kind: 'space', spaceId: budget }
