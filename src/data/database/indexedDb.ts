type Page = typeof globalThis.window

/** The page's own window, or a frame in it that took its place. */
let home: Page = globalThis.window

/** What a browser keeps in IndexedDB, open for as long as the page can reach it. */
export type IndexedDbReach = {
  /** Workers reach it only as long as the window that they come from does. */
  Worker: typeof Worker
  /** Settles when the browser has closed it: whoever reads there may then wait without end. */
  closed: Promise<unknown>
  end(): void
}

/** Makes sure that IndexedDB can be reached. */
export async function reachIndexedDb(): Promise<IndexedDbReach> {
  let watched: IDBDatabase
  try {
    watched = await openWatched()
  } catch {
    home = newHome()
    watched = await openWatched()
  }
  const closed = new Promise((resolve) => {
    watched.onclose = resolve
  })
  return { Worker: home.Worker, closed, end: () => watched.close() }
}

const openWatched = () => answerOf(home.indexedDB.open('kavro-watch'))

/**
 * Once the process that keeps the data has ended, Safari's engine gives a page no other connection,
 * and asks to load it anew. A new frame in the page gets one.
 */
function newHome(): Page {
  home.frameElement?.remove()
  const frame = document.createElement('iframe')
  frame.hidden = true
  document.body.append(frame)
  return frame.contentDocument?.defaultView ?? home
}

/** How long a database may stay in use after it was closed. */
const RELEASE_MS = 10_000

/** Deletes a database of this name; one that isn't there counts as deleted. */
export async function deleteFromIndexedDb(name: string): Promise<void> {
  const request = home.indexedDB.deleteDatabase(name)
  const stillUsed = new Promise<never>((_, reject) => {
    request.onblocked = () => {
      setTimeout(() => reject(new Error(`[db] ${name} в IndexedDB ещё занята`)), RELEASE_MS)
    }
  })
  await Promise.race([answerOf(request), stillUsed])
}

export const answerOf = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
