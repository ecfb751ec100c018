import { execFileSync } from 'node:child_process'
import {
  cpSync,
  existsSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import sirv from 'sirv'
import { onTestFinished } from 'vitest'
import { appFilesIn } from '../../scripts/buildFiles'

/** Once the page has a service worker, the app's files are on the device. */
export const filesAreKept = (page: Page) =>
  page.waitForFunction(() => navigator.serviceWorker.controller !== null)

/** A site with the app's build, which gives way to a newer one on `release`. */
export async function serveTwoBuilds() {
  const newer = mkdtempSync(join(tmpdir(), 'kavro-newer-'))
  cpSync('dist/web', newer, { recursive: true })
  const edit = (path: string, change: (text: string) => string) =>
    writeFileSync(join(newer, path), change(readFileSync(join(newer, path), 'utf8')))
  const scripts = (name: string) => appFilesIn(newer).filter((path) => path.includes(`/${name}-`))

  const [screens = ''] = scripts('registerApp')
  const newScreens = screens.replace('registerApp-', 'registerApp-newer')
  renameSync(join(newer, screens), join(newer, newScreens))
  for (const path of ['/index.html', ...scripts('index')]) {
    edit(path, (text) => text.replaceAll(screens, newScreens))
  }
  edit('/index.html', (text) => text.replace('<html', '<html data-build="newer"'))
  edit('/@powersync/worker.js', (text) => `${text}// newer`)
  execFileSync(process.execPath, ['--import', 'tsx', 'scripts/offlineFiles.ts', newer])

  let files = sirv('dist/web', { single: true })
  const server = createServer((request, response) => files(request, response))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
    rmSync(newer, { recursive: true })
  })
  const address = server.address()
  if (address === null || typeof address === 'string') throw new Error('no port')
  return {
    url: `http://localhost:${address.port}`,
    release: () => {
      // As many servers do, it answers with the page for whatever it lacks.
      files = sirv(newer, { single: true, dev: true, ignores: false })
    },
    /** Some of what is new in the newer build. */
    changed: [newScreens, '/@powersync/worker.js', '/index.html'],
    /** Has the server know only what the older build had there, until the returned arrival. */
    holdBack: (file: string) => {
      const [path, older] = [join(newer, file), join('dist/web', file)]
      renameSync(path, `${path}.late`)
      if (existsSync(older)) cpSync(older, path)
      return () => renameSync(`${path}.late`, path)
    },
  }
}
