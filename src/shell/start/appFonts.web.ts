/** The page itself names the fonts, and shows its texts without waiting for them. */
export const useFontsSettled = (): boolean => true
