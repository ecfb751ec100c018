import { useState } from 'react'
import { type Scope, sameScope } from '@/data/scope/scope'
import { EMPTY_FILTER, type TxFilter } from './filter'

export type TxFilterState = { filter: TxFilter; change: (part: Partial<TxFilter>) => void }

/** The filter of a scope. Another scope starts without one, and a return finds the old one again. */
export function useTxFilter(scope: Scope): TxFilterState {
  const [held, setHeld] = useState({ scope, filter: EMPTY_FILTER })
  const filter = sameScope(held.scope, scope) ? held.filter : EMPTY_FILTER
  return {
    filter,
    change: (part: Partial<TxFilter>) => setHeld({ scope, filter: { ...filter, ...part } }),
  }
}
