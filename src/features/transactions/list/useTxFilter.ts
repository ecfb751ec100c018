import { useCallback, useState } from 'react'
import { type Scope, sameScope } from '@/data/scope/scope'
import { EMPTY_FILTER, type TxFilter } from './filter'

type Held = { scope: Scope; filter: TxFilter }

const filterIn = (held: Held, scope: Scope): TxFilter =>
  sameScope(held.scope, scope) ? held.filter : EMPTY_FILTER

/**
 * The filter of a scope, and how to change parts of it. Another scope starts without one, and a
 * return finds the old one again.
 */
export function useTxFilter(scope: Scope): [TxFilter, (part: Partial<TxFilter>) => void] {
  const [held, setHeld] = useState({ scope, filter: EMPTY_FILTER })
  const change = useCallback(
    (part: Partial<TxFilter>) =>
      setHeld((before) => ({ scope, filter: { ...filterIn(before, scope), ...part } })),
    [scope],
  )
  return [filterIn(held, scope), change]
}
