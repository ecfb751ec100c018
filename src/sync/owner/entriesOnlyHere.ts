import { createStore, type ReadonlyStore } from '@/platform/store'

/**
 * Whether the device holds entries that no account does; null until that is known. A phone never
 * loses them by itself, so nobody there has to know.
 */
export const entriesOnlyHere: ReadonlyStore<boolean | null> = createStore<boolean | null>(null)

/** Keeps that current until the returned stop, and has the browser keep such entries. */
export const watchEntries = (): (() => void) => () => {}
