import { ownerSnapshot, subscribeOwner } from '../owner/owner'

/** Enough for all screens that a user moves between. */
export const QUERY_CACHE_LIMIT = 128

/** The last rows of each query, the one used last at the end. */
const cache = new Map<string, readonly unknown[]>()

// One owner's rows are not for the next one's eyes.
subscribeOwner(clearQueryCache)

/** What the query with this key gave last. The key holds the whole query, and so the rows' type. */
export function cachedRows<Row>(key: string): readonly Row[] | null {
  const rows = cache.get(key)
  if (!rows) return null
  cache.delete(key)
  cache.set(key, rows)
  return rows as readonly Row[]
}

/** Keeps rows for the next time; a screen that is late with a former owner's rows is ignored. */
export function rememberRows(owner: string, key: string, rows: readonly unknown[]): void {
  if (owner !== ownerSnapshot()) return
  cache.delete(key)
  cache.set(key, rows)
  for (const oldest of cache.keys()) {
    if (cache.size <= QUERY_CACHE_LIMIT) break
    cache.delete(oldest)
  }
}

export function clearQueryCache(): void {
  cache.clear()
}
