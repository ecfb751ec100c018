import { rename } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { build } from 'esbuild'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/**
 * Bundles a program that uses the app's own modules, with Node's twins of the platform files, for
 * tests that run the app in a process of its own: it starts much faster than the sources would.
 */
export async function buildNodeProgram(
  entry: string,
  alias: Record<string, string> = {},
): Promise<string> {
  // Within the repository, so that its libraries are found.
  const file = here(`../dist/programs/${entry.replaceAll('/', '-')}.mjs`)
  const outfile = `${file}.${process.pid}`
  await build({
    entryPoints: [here(`./${entry}.ts`)],
    outfile,
    bundle: true,
    platform: 'node',
    format: 'esm',
    packages: 'external',
    resolveExtensions: ['.node.ts', '.web.tsx', '.web.ts', '.tsx', '.ts', '.js', '.json'],
    alias: { 'react-native': 'react-native-web', ...alias },
    define: { __DEV__: 'true' },
    logLevel: 'warning',
  })
  // Other test files may be starting theirs right now.
  await rename(outfile, file)
  return file
}
