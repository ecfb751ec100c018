import type { Kv } from './localKv'
import { secureStore } from './secureStore'

export { createMemoryKv, createWebLocalKv, type Kv } from './localKv'

/** The store of this device's own preferences; a failure of the device reaches the caller. */
export function createDevicePreferenceKv(): Kv {
  return {
    get: (key) => secureStore.get(key),
    set: (key, value) => secureStore.set(key, value),
    remove: (key) => secureStore.remove(key),
  }
}

/** The store of everything else the app notes on this platform. */
export const createPlatformKv = createDevicePreferenceKv
