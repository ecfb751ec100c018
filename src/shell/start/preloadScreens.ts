/** Fetches the code of all screens ahead of time; a phone has it all. */
export async function preloadScreens(): Promise<void> {}
