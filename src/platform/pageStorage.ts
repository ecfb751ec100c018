export type StorageSource = () => Storage | null | undefined

/** Runs work on a storage of the page; gives nothing where there is none or the browser refuses. */
export const storageAccess =
  (source: StorageSource) =>
  <Result>(work: (storage: Storage) => Result): Result | undefined => {
    try {
      const storage = source()
      return storage ? work(storage) : undefined
    } catch {
      return undefined
    }
  }
