import type { Kv } from './localKv'
import { secureStore } from './secureStore'

export type { Kv } from './localKv'

/** What the app notes on this device by itself; a failure of the device reaches the caller. */
export const createPlatformKv = (): Kv => ({
  get: (key) => secureStore.get(key),
  set: (key, value) => secureStore.set(key, value),
  remove: (key) => secureStore.remove(key),
})
