/** Synchronises now, where pulling a list down cannot; phones have the pull. */
export function RefreshButton(_props: { testID?: string; compact?: boolean }) {
  return null
}
