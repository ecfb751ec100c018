import { LOCAL_QUERY_DEADLINE_MS } from '@/platform/deadlines'
import { createListeners } from '@/platform/listeners'
import { databaseInstance, repeatedQuery } from '../database'
import { splitIntact } from '../money/intact'
import { localOwner } from '../owner/owner'
import type { Load, Ready } from './load'
import { rememberLast } from './useMade'

/** A built query; what it gives back are records. */
export type LiveQuery<Row> = {
  compile(): CompiledQuery
  execute(): Promise<Row[]>
  /** Tells the rows that its readers can use from those that they must do without. */
  isIntact?(row: Row): boolean
}

type CompiledQuery = Parameters<typeof repeatedQuery>[0]

/** The rows of one query for all who watch it. Rows are shared: nobody may change them. */
export type LiveRows<Row> = {
  get(): Load<readonly Row[]>
  /** Renews them whenever a table that the query reads changes, until the last listener is gone. */
  subscribe(listener: () => void): () => void
}

/** Enough for all screens that a user moves between. */
export const REMEMBERED_QUERIES = 128

type Watched = LiveRows<unknown> & { isWatched(): boolean }

/** Each query by its text and parameters, the one asked for last at the end. */
const known = new Map<string, Watched>()

// One owner's rows are not for the next one's eyes, and a new file holds none of the old one's.
localOwner.subscribe(() => known.clear())
databaseInstance.subscribe(() => known.clear())

/** The live rows of a query; whoever builds the same one gets the same rows. */
export function liveRows<Row>(query: LiveQuery<Row>): LiveRows<Row> {
  const compiled = query.compile()
  const key = `${compiled.sql}\0${JSON.stringify(compiled.parameters)}`
  const live = known.get(key) ?? watchedRows(compiled, query)
  known.delete(key)
  known.set(key, live)
  if (known.size > REMEMBERED_QUERIES) forgetOldest()
  // The key holds the whole query, and so the rows' type.
  return live as LiveRows<Row>
}

/**
 * Has the next visitors of a screen wait for its rows: those that were there may be what it failed
 * of, and it would fail again before it had read any others.
 */
export function forgetIdleRows(): void {
  for (const [key, live] of known) {
    if (!live.isWatched()) known.delete(key)
  }
}

function forgetOldest(): void {
  for (const [key, live] of known) {
    if (known.size <= REMEMBERED_QUERIES) return
    if (!live.isWatched()) known.delete(key)
  }
}

function watchedRows(query: CompiledQuery, { isIntact }: LiveQuery<unknown>): Watched {
  const listeners = createListeners()
  const read = repeatedQuery(query)
  const remember = rememberLast<Pick<Ready<readonly unknown[]>, 'value' | 'leftOut'>>()
  let count = 0
  let stop: (() => void) | null = null
  let load: Load<readonly unknown[]> = { status: 'loading', since: Date.now() }

  function tell(next: Load<readonly unknown[]>): void {
    load = next
    listeners.tell()
  }

  async function readIntact() {
    const rows = await read()
    return remember([rows], () => {
      if (!isIntact) return { value: rows }
      const { intact, broken } = splitIntact(rows, isIntact)
      return { value: intact, ...(broken.length > 0 && { leftOut: broken.length }) }
    })
  }

  function start(): void {
    if (load.status !== 'ready') load = { status: 'loading', since: Date.now() }
    const deadline = setTimeout(() => {
      if (load.status === 'loading') tell({ status: 'stuck', why: 'timeout', retry })
    }, LOCAL_QUERY_DEADLINE_MS)
    const watch = databaseInstance
      .get()
      .customQuery({ compile: () => query, execute: async () => [await readIntact()] })
      .watch()
    watch.registerListener({
      onStateChange({ isFetching, error, data: [rows] }) {
        if (error) tell({ status: 'failed', error, retry })
        else if (rows) tell({ status: 'ready', ...rows, ...(isFetching && { refreshing: true }) })
      },
    })
    stop = () => {
      clearTimeout(deadline)
      void watch.close()
      stop = null
      // From now on they may be out of date, which the next visitor must know from the first look.
      if (load.status === 'ready') load = { ...load, refreshing: true }
    }
  }

  function retry(): void {
    stop?.()
    if (count > 0) start()
    listeners.tell()
  }

  return {
    get: () => load,
    isWatched: () => count > 0,
    subscribe(listener) {
      const forget = listeners.add(listener)
      count += 1
      if (!stop) start()
      return () => {
        forget()
        count -= 1
        // A screen that takes another's place listens only after that one has stopped.
        queueMicrotask(() => {
          if (count === 0) stop?.()
        })
      }
    },
  }
}
