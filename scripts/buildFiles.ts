import { readdirSync, statSync } from 'node:fs'
import { join, sep } from 'node:path'

/** The addresses of all files in a folder, "/" first. */
export const filesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => statSync(join(folder, name)).isFile())
    .map((name) => `/${name.split(sep).join('/')}`)
    .sort()

/** Nobody fetches these to run the app: source maps, and the SDK's databases of other kinds. */
const LEFT_OUT =
  /\.(map|txt|html|br|gz)$|^\/(sw\.js|metadata\.json)$|\/(mc-)?wa-sqlite-async-|\/mc-wa-sqlite-/

/** The files with which the database runs in a browser that has only IndexedDB for it. */
export const indexedDbFilesIn = (build: string): string[] =>
  filesIn(build).filter((path) => /\/wa-sqlite-async-[^/]*\.(js|wasm)$/.test(path))

/** The files of an exported browser edition that run the app, besides its page and service worker. */
export const appFilesIn = (build: string): string[] =>
  filesIn(build).filter((path) => !LEFT_OUT.test(path))
