import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { appFilesIn, filesIn, indexedDbFilesIn } from './buildFiles'

// npx tsx scripts/offlineFiles.ts FOLDER
// Finishes an exported browser edition: tells its service worker which files to keep on the device.

/** The first part of every address that is a screen of the app; "" is the start page's. */
function screenAddresses(): string[] {
  const names = filesIn('src/routes').map((path) => path.replace(/\/\([^)]+\)/, '').split('/')[1])
  const screens = names.filter((name) => name !== undefined && /^[^_+]/.test(name))
  return [
    ...new Set(screens.map((name) => name?.replace(/\.ts$/, '').replace(/^index$/, '') ?? '')),
  ]
}

/** The one script whose name stays the same when its content changes. */
const WORKER = '/@powersync/worker.js'

const checksum = (file: string): string =>
  `sha256-${createHash('sha256').update(readFileSync(file)).digest('base64')}`

function finish(build: string): void {
  const files = appFilesIn(build)
  const worker = readFileSync('public/sw.js', 'utf8')
  const hash = createHash('sha256').update(worker)
  for (const path of [...files, '/index.html'])
    hash.update(path).update(readFileSync(join(build, path)))

  const kavroBuild = {
    version: hash.digest('hex').slice(0, 16),
    // The page itself goes by its address: servers may send "/index.html" there.
    files: ['/', ...files],
    indexedDbFiles: indexedDbFilesIn(build),
    integrity: { [WORKER]: checksum(join(build, WORKER)) },
    routes: screenAddresses(),
  }
  writeFileSync(
    join(build, 'sw.js'),
    `self.kavroBuild = ${JSON.stringify(kavroBuild, null, 1)}\n\n${worker}`,
  )
}

const [build = 'dist/web'] = process.argv.slice(2)
finish(build)
