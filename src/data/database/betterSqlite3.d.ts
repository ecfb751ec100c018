// The library brings no types; this is the part of it that the Node client uses.
declare module 'better-sqlite3' {
  type Statement = {
    /** Whether the statement gives rows. */
    readonly reader: boolean
    raw(): Statement
    columns(): { name: string }[]
    all(parameters: unknown[]): (string | number | bigint | Uint8Array | null)[][]
    run(parameters: unknown[]): { changes: number; lastInsertRowid: number | bigint }
  }

  export default class Database {
    constructor(path: string, options?: { readonly?: boolean })
    prepare(sql: string): Statement
    loadExtension(path: string, entryPoint: string): void
    close(): void
  }
}
