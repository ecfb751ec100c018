const DAY_MS = 86_400_000

/** More dates than the 32 whose offsets the phones' engine keeps. */
const DATES = 40
/** Dates that lie closer together may share an offset that is kept. */
const APART_MS = 30 * DAY_MS

/**
 * Has the phones' engine ask the system for the time zone again. It would go on with the offsets
 * that it has read, so they have to give way to those of dates that nobody else asks for.
 */
export function rereadTimeZone(): void {
  const first = Date.now() + 400 * DAY_MS
  for (let date = 0; date < DATES; date++) {
    new Date(first + date * APART_MS).getTimezoneOffset()
  }
}
