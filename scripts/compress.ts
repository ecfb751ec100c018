import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import { appFilesIn, indexedDbFilesIn } from './buildFiles'

// npx tsx scripts/compress.ts FOLDER
// Puts the compressed forms of an exported browser edition's files beside them, for its server.

async function compress(path: string): Promise<void> {
  const content = await readFile(path)
  const params = { [constants.BROTLI_PARAM_SIZE_HINT]: content.length }
  await writeFile(`${path}.br`, await promisify(brotliCompress)(content, { params }))
  await writeFile(`${path}.gz`, await promisify(gzip)(content, { level: 9 }))
}

const [build = 'dist/web'] = process.argv.slice(2)
const files = ['/index.html', '/sw.js', ...appFilesIn(build), ...indexedDbFilesIn(build)]
// Pictures and the browser's fonts are compressed already.
Promise.all(
  files.filter((path) => !/\.(png|woff2)$/.test(path)).map((path) => compress(join(build, path))),
)
