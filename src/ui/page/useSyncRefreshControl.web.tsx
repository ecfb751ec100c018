/** React Native Web knows no pull; in browsers `RefreshButton` does it. */
export function useSyncRefreshControl(): undefined {
  return undefined
}
