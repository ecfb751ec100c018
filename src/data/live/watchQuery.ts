import type { KavroPowerSyncDatabase } from '../database'

/** A built query; what it gives back are records. */
export type LiveQuery<Row> = {
  compile(): { readonly sql: string; readonly parameters: readonly unknown[] }
  execute(): Promise<Row[]>
}

/** What has come of a query so far; `rows` is null until its first result. */
export type Watched<Row> = {
  key: string
  rows: readonly Row[] | null
  fetching: boolean
  error: Error | null
}

/** Tells a query from every other, parameters included. */
export function queryKey(query: LiveQuery<unknown>): string {
  const { sql, parameters } = query.compile()
  return `${sql}\0${JSON.stringify(parameters)}`
}

/** Runs a query now and whenever a table that it reads has changed, until the returned stop. */
export function watchQuery<Row>(
  database: KavroPowerSyncDatabase,
  key: string,
  query: LiveQuery<Row>,
  tell: (watched: Watched<Row>) => void,
): () => void {
  const watch = database
    .customQuery<Row>({
      compile: query.compile.bind(query),
      execute: () => query.execute(),
    })
    .watch()
  watch.registerListener({
    onStateChange({ isLoading, isFetching, error, data }) {
      tell({ key, rows: isLoading || error ? null : data, fetching: isFetching, error })
    },
  })
  return () => {
    watch.close()
  }
}
