// Answers for the app's own files from the device, so that Kavro also opens without a network.
// scripts/offlineFiles.ts puts the files of the build in front of this, in `self.kavroBuild`.

const { version, files, indexedDbFiles, integrity, routes } = self.kavroBuild
const FAMILY = 'kavro-build-'
const OWN_FILES = new Set([...files, ...indexedDbFiles])

self.addEventListener('install', (event) => {
  event.waitUntil(keepFiles())
})

async function keepFiles() {
  const needed = (await isInIndexedDb()) ? [...files, ...indexedDbFiles] : files
  const name = FAMILY + version
  // When the server goes back to an older build, that may be the one that still runs.
  const isKept = await caches.has(name)
  const cache = await caches.open(name)
  try {
    await Promise.all(needed.map(async (path) => cache.put(path, await fetchFile(path))))
  } catch (error) {
    // All or none.
    if (!isKept) await caches.delete(name)
    throw error
  }
}

/**
 * While the build is still on its way to the server, that may answer with an error, with the page in
 * place of a file, or with what an older build had there. Kept, each would leave the app blank.
 */
async function fetchFile(path) {
  // The browser's own cache may hold the same name from an older build.
  const answer = await fetch(path, { cache: 'no-cache', integrity: integrity[path] })
  const isPage = answer.headers.get('Content-Type')?.startsWith('text/html')
  const isThere = path === '/' ? await startsThisBuild(answer.clone()) : !isPage
  if (!answer.ok || !isThere) throw new Error(`${path} is not there yet`)
  return answer
}

/** Whether a page loads this build's scripts. Its text may differ: some hosts add to it. */
async function startsThisBuild(page) {
  const scripts = (await page.text()).match(/\/_expo\/[^"'\s>]+/g)
  return scripts?.every((path) => OWN_FILES.has(path)) ?? false
}

/** Whether the app's database lies there: few browsers need that, and its files are large. */
async function isInIndexedDb() {
  try {
    return (await indexedDB.databases()).some(({ name }) => name === 'kavro.db')
  } catch {
    return false
  }
}

self.addEventListener('activate', (event) => {
  event.waitUntil(Promise.all([dropOldFiles(), self.clients.claim()]))
})

/** Keeps one build besides this one: another tab may still run it, and open more of its screens. */
async function dropOldFiles() {
  const builds = (await caches.keys()).filter((name) => name.startsWith(FAMILY))
  const others = builds.filter((name) => name !== FAMILY + version)
  await Promise.all(others.slice(0, -1).map((name) => caches.delete(name)))
}

// The page sends this once the user wants the newer build.
self.addEventListener('message', ({ data }) => {
  if (data === 'take-over') self.skipWaiting()
})

self.addEventListener('fetch', (event) => {
  const path = fileFor(event.request)
  if (path !== null) event.respondWith(answer(path, event.request))
})

/** The file that answers a request; null leaves the request to the network. */
function fileFor({ method, mode, url }) {
  const { origin, pathname } = new URL(url)
  if (method !== 'GET' || origin !== self.location.origin) return null
  if (mode === 'navigate') return routes.includes(pathname.split('/')[1]) ? '/' : null
  return OWN_FILES.has(pathname) || pathname.startsWith('/_expo/') ? pathname : null
}

async function answer(path, request) {
  const cache = await caches.open(FAMILY + version)
  return (await cache.match(path)) ?? (await caches.match(path)) ?? fetch(request)
}
