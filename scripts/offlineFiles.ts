import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, sep } from 'node:path'

// npx tsx scripts/offlineFiles.ts FOLDER
// Finishes an exported browser edition: tells its service worker which files to keep on the device.

/** Nobody fetches these to run the app: source maps, and the SDK's databases of other kinds. */
const LEFT_OUT =
  /\.(map|txt|html)$|^\/(sw\.js|metadata\.json)$|\/(mc-)?wa-sqlite-async-|\/mc-wa-sqlite-/

const filesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => statSync(join(folder, name)).isFile())
    .map((name) => `/${name.split(sep).join('/')}`)
    .sort()

/** The first part of every address that is a screen of the app; "" is the start page's. */
function screenAddresses(): string[] {
  const names = filesIn('src/routes').map((path) => path.replace(/\/\([^)]+\)/, '').split('/')[1])
  const screens = names.filter((name) => name !== undefined && /^[^_+]/.test(name))
  return [
    ...new Set(screens.map((name) => name?.replace(/\.ts$/, '').replace(/^index$/, '') ?? '')),
  ]
}

function finish(build: string): void {
  const files = filesIn(build).filter((path) => !LEFT_OUT.test(path))
  const worker = readFileSync('public/sw.js', 'utf8')
  const hash = createHash('sha256').update(worker)
  for (const path of [...files, '/index.html'])
    hash.update(path).update(readFileSync(join(build, path)))

  const kavroBuild = {
    version: hash.digest('hex').slice(0, 16),
    // The page itself goes by its address: servers may send "/index.html" there.
    files: ['/', ...files],
    routes: screenAddresses(),
  }
  writeFileSync(
    join(build, 'sw.js'),
    `self.kavroBuild = ${JSON.stringify(kavroBuild, null, 1)}\n\n${worker}`,
  )
}

const [build = 'dist/web'] = process.argv.slice(2)
finish(build)
