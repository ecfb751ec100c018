import { ctx as routes } from 'expo-router/_ctx'

/** By then the start screen has read its data. */
const AFTER_START_MS = 1000

/**
 * Fetches the code of all screens, one after the other. React holds a screen back for 0.3 s that it
 * had to wait for, even if the code took no time to come.
 */
export async function preloadScreens(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, AFTER_START_MS))
  for (const file of routes.keys()) {
    // What can't be fetched now is when its screen is opened.
    await Promise.resolve(routes(file)).catch(() => {})
  }
}
