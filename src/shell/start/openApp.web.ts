import 'expo'
import { errorText } from '@/platform/errorText'
import { sleep } from '@/platform/patience'
import { startDataAhead } from './dataStart'

/**
 * Covers the first words between the page and its database. Loading the screens would hold them up,
 * and the first screen comes 50 ms later.
 */
const HEAD_START_MS = 50

const FIRST_RETRY_MS = 3000
const LONGEST_RETRY_MS = 60_000

/**
 * A first visit has no copy of the screens' file yet, and that may be lost on its way. A reload might
 * then end on the browser's own error page.
 */
async function loadScreens(retryMs = FIRST_RETRY_MS): Promise<void> {
  try {
    await import('./registerApp')
  } catch (error) {
    console.warn(`[bootstrap] экраны не загрузились: ${errorText(error)}`)
    await sleep(retryMs)
    if (await isBuildReplaced().catch(() => false)) return window.location.reload()
    await runScreensAnew()
    await loadScreens(Math.min(retryMs * 2, LONGEST_RETRY_MS))
  }
}

/**
 * Runs the screens' file from an address that is new to the browser. Halfway through a change of
 * builds, servers send a page in place of a file: browsers may keep that under the file's own
 * address, and the bundler never asks again for what has "loaded".
 */
function runScreensAnew(): Promise<unknown> {
  const file = document.querySelector<HTMLLinkElement>('link[as="script"]')
  if (!file) return Promise.resolve()
  const script = document.createElement('script')
  script.src = `${file.href}?${Date.now()}`
  const settled = new Promise((settle) => {
    script.onload = settle
    script.onerror = settle
  })
  document.head.append(script)
  return settled
}

/**
 * Whether a reload would bring another build, whose files are all there. Then this one's are gone for
 * good, while the same build needs no reload: a page that is lost in one can't try again.
 */
async function isBuildReplaced(): Promise<boolean> {
  const page = await (await fetch('/', { cache: 'no-cache' })).text()
  const scripts = page.match(/\/_expo\/[^"'\s>]+/g) ?? []
  const own = document.documentElement.innerHTML
  if (scripts.every((path) => own.includes(path))) return false
  const answers = await Promise.all(scripts.map((path) => fetch(path, { method: 'HEAD' })))
  return answers.every(
    ({ ok, headers }) => ok && !headers.get('Content-Type')?.startsWith('text/html'),
  )
}

if (window.top === window) {
  // A browser takes longer to open the database than to load all else. So that begins first, and the
  // screens, which are a file of their own, follow while it opens.
  startDataAhead()
  setTimeout(loadScreens, HEAD_START_MS)
} else {
  // Another site could show the signed-in app in a frame, and steer what its user presses.
  console.warn('[bootstrap] страница открыта во фрейме, приложение не запускается')
}
