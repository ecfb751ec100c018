import { useState } from 'react'
import { type Load, mapLoad } from './load'

/**
 * What `make` makes of the values that `all` has brought together. It is made anew only when one of
 * them or of `others` has changed, so that all that hangs on it may stay as it is; lint sees to it
 * that `others` names whatever else `make` uses.
 */
export function useMade<Values extends readonly unknown[], Made>(
  load: Load<Values>,
  make: (values: Values) => Made,
  others: readonly unknown[],
): Load<Made> {
  const [remember] = useState(() => rememberLast<Made>())
  return mapLoad(load, (values) => remember([...values, ...others], () => make(values)))
}

/** Gives the last result again for as long as it is asked for with the same things. */
export function rememberLast<Made>() {
  let last: { from: readonly unknown[]; made: Made } | null = null
  return (from: readonly unknown[], make: () => Made): Made => {
    const known = last?.from
    const isSame = known?.length === from.length && from.every((it, at) => Object.is(it, known[at]))
    if (!last || !isSame) last = { from, made: make() }
    return last.made
  }
}
