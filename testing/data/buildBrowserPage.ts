import { cp, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { build } from 'esbuild'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Bundles a bare page with the browser twins of the app's modules, and the database's worker. */
export async function buildBrowserPage(
  out: string,
  entry = here('./browserPage.ts'),
): Promise<void> {
  await build({
    entryPoints: [entry],
    outfile: `${out}/page.js`,
    bundle: true,
    format: 'esm',
    resolveExtensions: ['.web.ts', '.web.tsx', '.web.js', '.ts', '.tsx', '.mjs', '.js', '.json'],
    mainFields: ['browser', 'module', 'main'],
    alias: { 'react-native': 'react-native-web' },
    loader: { '.js': 'jsx' },
    external: ['*.wasm'],
    minify: true,
    define: {
      __DEV__: 'false',
      global: 'globalThis',
      'process.env.NODE_ENV': '"production"',
      'process.env.EXPO_OS': '"web"',
    },
    banner: { js: 'globalThis.process ??= { env: {} };' },
    logLevel: 'error',
  })
  const page = '<link rel="icon" href="data:,"><script type="module" src="/page.js"></script>'
  await writeFile(`${out}/index.html`, `<!doctype html>${page}`)
  await cp(here('../../public/@powersync'), `${out}/@powersync`, { recursive: true })
}
