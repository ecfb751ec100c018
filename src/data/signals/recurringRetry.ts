import { createListeners } from '@/platform/listeners'

/** Why a recurring transaction that was blocked, or has just been planned, may now post. */
export type RecurringRetry = 'upload' | 'rates' | 'own-rates' | 'templates'

const retries = createListeners<[RecurringRetry]>()

export const notifyRecurringRetry = retries.tell
export const subscribeRecurringRetry = retries.add
