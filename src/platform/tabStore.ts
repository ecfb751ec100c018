import { storageAccess } from './pageStorage'
import { createStore, type Store } from './store'

const onStorage = storageAccess(() => globalThis.sessionStorage)

/**
 * A store whose value a browser's tab keeps over reloads until it closes, and shows to no other: phones
 * reload pages by themselves. `write` gives null for what isn't worth keeping. An app has no tabs, and
 * keeps nothing.
 */
export function createTabStore<T>(
  key: string,
  read: (text: string) => T | null,
  write: (value: T) => string | null,
): Store<T | null> {
  const kept = onStorage((storage) => storage.getItem(key)) ?? null
  const store = createStore(kept === null ? null : read(kept))
  store.subscribe(() => {
    const value = store.get()
    const text = value === null ? null : write(value)
    onStorage((storage) => (text === null ? storage.removeItem(key) : storage.setItem(key, text)))
  })
  return store
}
