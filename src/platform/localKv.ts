import { type StorageSource, storageAccess } from './pageStorage'

/** A small store of texts by key. Keys are dotted names under "kavro."; a flag is "1" or absent. */
export type Kv = {
  get(key: string): Promise<string | null>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}

/** A store that ends with the process. */
export function createMemoryKv(): Kv {
  const items = new Map<string, string>()
  return {
    async get(key) {
      return items.get(key) ?? null
    },
    async set(key, value) {
      items.set(key, value)
    },
    async remove(key) {
      items.delete(key)
    },
  }
}

const pageStorage: StorageSource = () => globalThis.localStorage

/**
 * A store on the browser's local storage. It never fails: what the browser has no storage for, or
 * refuses because it is full, lives in memory until the page closes.
 */
export function createWebLocalKv(source: StorageSource = pageStorage): Kv {
  const memory = createMemoryKv()
  const onStorage = storageAccess(source)

  return {
    async get(key) {
      return (await memory.get(key)) ?? onStorage((storage) => storage.getItem(key)) ?? null
    },
    async set(key, value) {
      const isStored = onStorage((storage) => {
        storage.setItem(key, value)
        return true
      })
      // The storage may still hold an older value, which must not win.
      await (isStored ? memory.remove(key) : memory.set(key, value))
    },
    async remove(key) {
      onStorage((storage) => storage.removeItem(key))
      await memory.remove(key)
    },
  }
}
