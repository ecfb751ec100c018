import type { View } from 'react-native'

type Stops = { onKeyDown?: (event: unknown) => void; onFocus?: () => void }

/** Phones have no Tab key. */
export const useChoiceStops = (_group: { readonly current: View | null }): Stops => ({})
