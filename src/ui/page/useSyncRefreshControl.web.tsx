/** A browser keeps the pull for itself; there `RefreshButton` does it. */
export function useSyncRefreshControl(): undefined {
  return undefined
}
