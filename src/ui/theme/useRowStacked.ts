import { useWindowDimensions } from 'react-native'

/** The system's font scale above which label and value stand one above the other. */
const FORM_ROW_STACK_ABOVE_FONT_SCALE = 1.15

function formRowStacked(fontScale: number): boolean {
  return fontScale > FORM_ROW_STACK_ABOVE_FONT_SCALE
}

/** Whether form rows stack now. */
export function useRowStacked(): boolean {
  return formRowStacked(useWindowDimensions().fontScale)
}
