const NUMBER = /^-?\d+(\.\d+)?$/

/** A moment in the form that rows written here keep: UTC, with milliseconds. */
export const formatSyncTimestamp = (moment: Date): string => moment.toISOString()

/**
 * Reads a stored moment: milliseconds, this app's own text, or the service's, which has a space
 * between day and time. Anything else gives an invalid date.
 */
export function parseSyncTimestamp(stored: number | string): Date {
  if (typeof stored === 'number') return new Date(stored)
  if (NUMBER.test(stored)) return new Date(Number(stored))
  return new Date(stored.replace(' ', 'T'))
}
