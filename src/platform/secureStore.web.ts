import { createWebLocalKv } from './localKv'
import type { SecureStoreOptions } from './secureStore.ts'

export type { SecureStoreOptions } from './secureStore.ts'

const items = createWebLocalKv()

/**
 * Stands in for the phones' encrypted store, and protects nothing. The browser edition keeps no
 * secret here; only a development build that drives the phones' transport does.
 */
export const secureStore = {
  get: (key: string, _options?: SecureStoreOptions) => items.get(key),
  set: (key: string, value: string, _options?: SecureStoreOptions) => items.set(key, value),
  remove: (key: string, _options?: SecureStoreOptions) => items.remove(key),
}
