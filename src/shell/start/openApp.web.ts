import 'expo'
import { startDataAhead } from './dataStart'

/**
 * Covers the first words between the page and its database. Loading the screens would hold them up,
 * and the first screen comes 50 ms later.
 */
const HEAD_START_MS = 50

if (window.top === window) {
  // A browser takes longer to open the database than to load all else. So that begins first, and the
  // screens, which are a file of their own, follow while it opens.
  startDataAhead()
  setTimeout(() => import('./registerApp'), HEAD_START_MS)
} else {
  // Another site could show the signed-in app in a frame, and steer what its user presses.
  console.warn('[bootstrap] страница открыта во фрейме, приложение не запускается')
}
