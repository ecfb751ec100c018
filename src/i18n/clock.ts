/** The app's clock: the only source of "now" and "today" for screens and calculations. */
export const appNow = (): Date => new Date()
