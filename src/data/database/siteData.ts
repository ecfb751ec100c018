import { createStore, type ReadonlyStore } from '@/platform/store'

/** A phone deletes an app's data only when the app is closed. */
export const siteDataCleared: ReadonlyStore<boolean> = createStore(false)

export function watchSiteData(): void {}

/** A phone never deletes it by itself. */
export async function keepSiteData(): Promise<void> {}

/** On a phone the database itself tells a full disk from a broken one. */
export const isDiskFull = async (): Promise<boolean> => false
