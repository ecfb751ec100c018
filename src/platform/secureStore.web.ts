import { createWebLocalKv } from './localKv'
import type { SecureStoreOptions } from './secureStore.ts'

export type { SecureStoreOptions } from './secureStore.ts'

const items = createWebLocalKv()

/**
 * Stands in for the phones' encrypted store when a development build drives their transport in a
 * browser. It protects nothing; the real browser edition keeps no secret here.
 */
export const secureStore = {
  get: (key: string, _options?: SecureStoreOptions) => items.get(key),
  set: (key: string, value: string, _options?: SecureStoreOptions) => items.set(key, value),
  remove: (key: string, _options?: SecureStoreOptions) => items.remove(key),
}
