import type { View } from 'react-native'
import { focusForReader } from './focusForReader'

/** Moves the screen reader to a list of choices. */
export const focusChoice = (list: View | null): void => focusForReader(list)
