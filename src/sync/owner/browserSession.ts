import { createStore, type ReadonlyStore } from '@/platform/store'

/*
 * A browser that keeps its session in a cookie holds data only while its user is signed in. A phone
 * keeps its data, so none of this concerns it.
 */

/** "signed-out": the app starts without opening any data. */
export const applyLocalDbPolicyOnBoot = async (
  _hasSession: boolean,
): Promise<'continue' | 'signed-out'> => 'continue'

/** Whether the page is erasing its data and about to leave. */
export const sessionEnding: ReadonlyStore<boolean> = createStore(false)

/** Signs the user out and erases their data, as far as the service can be reached. */
export async function endBrowserSession(): Promise<void> {}

/** Erases the browser's data and loads the page anew. */
export async function eraseBrowserData(): Promise<void> {}

/** Forgets whose data the browser holds; the next start then deletes what is left of it. */
export function forgetBrowserOwner(): void {}

/**
 * Opens `path` in a fresh page, whose start settles whose data the browser holds: the user has just
 * signed in, or agreed to lose another user's data.
 */
export function reloadAfterSignIn(_path: string): void {}
