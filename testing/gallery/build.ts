/*
 * Bundles the gallery with esbuild into a folder that can be served as a static site. The folder
 * is made first, esbuild then writes main.js and its chunks there, and the page and the fonts are
 * added last. The page asks for /main.js, so the folder has to be the root of whatever serves it.
 */
import { cp, mkdir, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { build } from 'esbuild'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Where the gallery is built to by default; no build for users takes anything from it. */
export const GALLERY_OUT = here('../../dist/gallery')

const PAGE = `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><title>Kavro gallery</title><link rel="icon" href="data:,">
<meta name="viewport" content="width=device-width, initial-scale=1">
<style>html,body,#root{height:100%;margin:0}#root{display:flex;flex-direction:column}</style>
</head><body><div id="root"></div><script type="module" src="/main.js"></script></body></html>`

/** Bundles the gallery in about a second, with the browser twins of all files. */
export async function buildGallery(out = GALLERY_OUT): Promise<string> {
  await mkdir(out, { recursive: true })
  // Extensions are tried in order, so a .web.tsx file wins over a .tsx file of the same name. The
  // esm format is needed both for splitting and for the top-level await in main.tsx. The banner
  // gives browser code a process object before it reads process.env.
  await build({
    entryPoints: [here('./main.tsx')],
    outdir: out,
    bundle: true,
    splitting: true,
    format: 'esm',
    jsx: 'automatic',
    sourcemap: 'linked',
    resolveExtensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'],
    mainFields: ['browser', 'module', 'main'],
    alias: { 'react-native': 'react-native-web', 'expo-router': here('./router.ts') },
    loader: { '.js': 'jsx', '.ttf': 'file', '.png': 'file' },
    define: {
      __DEV__: 'true',
      global: 'globalThis',
    },
    banner: { js: 'globalThis.process ??= { env: { NODE_ENV: "development", EXPO_OS: "web" } };' },
    logLevel: 'warning',
  })
  await writeFile(`${out}/index.html`, PAGE)
  await cp(here('../../public/fonts'), `${out}/fonts`, { recursive: true, force: true })
  return out
}
