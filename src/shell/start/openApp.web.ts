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

/** A first visit has no copy of the screens' file yet, and that may be lost on its way. */
async function loadScreens(retryMs = FIRST_RETRY_MS): Promise<void> {
  try {
    await import('./registerApp')
  } catch (error) {
    console.warn(`[bootstrap] экраны не загрузились: ${errorText(error)}`)
    await sleep(retryMs)
    if (await isBuildReplaced().catch(() => false)) window.location.reload()
    else await loadScreens(Math.min(retryMs * 2, LONGEST_RETRY_MS))
  }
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
