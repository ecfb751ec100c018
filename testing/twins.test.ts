import { readdirSync } from 'node:fs'
import { build } from 'esbuild'
import { expect, test } from 'vitest'

/** A file that stands in for another one on some platform, such as `thing.web.ts` for `thing.ts`. */
const TWIN = /\.(web|ios|android|node)(?=\.tsx?$)/

/** The values that each file exports, by its path without the ending. */
async function exportsOf(files: string[]): Promise<Map<string, string[]>> {
  const { metafile } = await build({
    entryPoints: files,
    outbase: '.',
    outdir: '.',
    format: 'esm',
    write: false,
    metafile: true,
    logLevel: 'error',
  })
  const outputs = Object.entries(metafile.outputs)
  return new Map(outputs.map(([path, { exports }]) => [path.replace(/\.js$/, ''), exports]))
}

// The compiler only ever sees the original. A twin may hold more, for others of its own platform.
test('the twins of a file export all that it does', async () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((path) => /\.tsx?$/.test(path) && !/\.test\.tsx?$/.test(path))
    .map((path) => `src/${path}`)
  const twins = sources.filter((path) => TWIN.test(path))
  const withoutEnding = (path: string) => path.replace(/\.tsx?$/, '')
  const originals = new Set(twins.map((path) => withoutEnding(path.replace(TWIN, ''))))
  const files = sources.filter((path) => TWIN.test(path) || originals.has(withoutEnding(path)))

  const names = await exportsOf(files)
  expect(twins).not.toHaveLength(0)
  for (const twin of twins.map(withoutEnding)) {
    const original = twin.replace(/\.\w+$/, '')
    expect(names.get(twin), twin).toEqual(expect.arrayContaining(names.get(original) ?? ['?']))
  }
})
