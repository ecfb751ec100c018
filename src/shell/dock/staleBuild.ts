// Only the browser edition brings its newer builds by itself.

/** Keeps the app's own files on the device, so that it also starts without a network. */
export function useOfflineFiles(): void {}

/** Whether a newer build is ready to take over. */
export const useStaleBuild = (): boolean => false

export function reloadToLatestBuild(): void {}

/** Keeps an old build from data that a newer one has worked on. */
export async function leaveDataToNewerBuild(): Promise<void> {}
