import { useSyncExternalStore } from 'react'
import { createListeners } from './listeners'

/** A value that lives as long as the process, and that others can watch. */
export type Store<T> = {
  get(): T
  /** Replaces the value; listeners hear of it only when it really differs. */
  set(value: T): void
  subscribe(listener: () => void): () => void
}

/** `same` decides what counts as no change; by default only the identical value. */
export function createStore<T>(initial: T, same: (a: T, b: T) => boolean = Object.is): Store<T> {
  let current = initial
  const listeners = createListeners()
  return {
    get: () => current,
    set(value) {
      if (same(current, value)) return
      current = value
      listeners.tell()
    },
    subscribe: listeners.add,
  }
}

/** A store for those who may only watch it. */
export type ReadonlyStore<T> = Pick<Store<T>, 'get' | 'subscribe'>

/** The store's value, in a component that redraws when it changes. */
export function useStore<T>(store: ReadonlyStore<T>): T {
  return useSyncExternalStore(store.subscribe, store.get, store.get)
}
