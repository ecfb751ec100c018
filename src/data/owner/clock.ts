import { serviceNowMs } from '@/services'

/** The `updatedAt` of a row written now, on the clock that the service shares. */
export const newUpdatedAt = (): Date => new Date(serviceNowMs())

/** The `updatedAt` of a row that gives way to any copy which the service already has. */
export const MERGE_YIELD_AT = new Date(0)

/**
 * The same for what a user has set by hand: it gives way to whatever another device's user has set,
 * but not to rows that the app has made by itself.
 */
export const MERGE_YIELD_TO_USER_AT = new Date(1)
