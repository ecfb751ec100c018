import { useState } from 'react'
import { appNow } from '@/i18n'

/** How long a screen may keep its old figures while their data is read anew. */
export const SETTLE_HOLD_MS = 1000

/** Remembers the last settled value of one subject and decides when the next one may show. */
export function createSettler<T>(firstKey: string) {
  let key = firstKey
  let held: { readonly value: T } | null = null
  let heldSince: number | null = null

  const hold = (value: T): T => {
    held = { value }
    return value
  }

  return function settle(
    value: T,
    refreshing: boolean,
    enabled: boolean,
    nextKey: string,
    now: number,
    pinned: boolean,
  ): T {
    if (!enabled || nextKey !== key) {
      key = nextKey
      held = null
      heldSince = null
      return value
    }
    if (!refreshing && !pinned) {
      heldSince = null
      return hold(value)
    }
    if (!held) return hold(value)
    heldSince ??= now
    const { value: settled } = held
    return pinned || now - heldSince <= SETTLE_HOLD_MS ? settled : hold(value)
  }
}

/**
 * Keeps a screen's figures steady while their data is read anew. `enabled` false turns that off,
 * a new `key` is a new subject, and `pinned` holds the old value for as long as it lasts.
 */
export function useSettled<T>(
  value: T,
  refreshing: boolean,
  enabled: boolean,
  key = '',
  now = appNow().getTime(),
  pinned = false,
): T {
  const [settle] = useState(() => createSettler<T>(key))
  return settle(value, refreshing, enabled, key, now, pinned)
}
