import { isInstalledPage } from './device'
import { storageAccess } from './pageStorage'
import { createStore, type Store } from './store'

type Read<T> = (text: string) => T | null
type Write<T> = (value: T) => string | null

const inTab = storageAccess(() => globalThis.sessionStorage)
const onDevice = storageAccess(() => globalThis.localStorage)

/**
 * A store whose value a browser's tab keeps over reloads until it closes, and shows to no other: phones
 * reload pages by themselves. `write` gives null for what isn't worth keeping. An app has no tabs, and
 * keeps nothing.
 */
export const createTabStore = <T>(key: string, read: Read<T>, write: Write<T>) =>
  createKeptStore(inTab, key, read, write)

/**
 * The same for what an installed page has to find at its next start: phones end it as soon as its user
 * looks elsewhere, and its tab with it.
 */
export const createRestartStore = <T>(key: string, read: Read<T>, write: Write<T>) =>
  createKeptStore(isInstalledPage() ? onDevice : inTab, key, read, write)

function createKeptStore<T>(
  onStorage: typeof inTab,
  key: string,
  read: Read<T>,
  write: Write<T>,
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
