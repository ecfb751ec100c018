import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

function onPath(name: string): string | undefined {
  try {
    return execFileSync('which', [name], { encoding: 'utf8', stdio: 'pipe' }).trim() || undefined
  } catch {
    return undefined
  }
}

function installed(): string | undefined {
  for (const name of NAMES) {
    const path = onPath(name)
    if (path !== undefined) return path
  }
  return PLACES.find((place) => existsSync(place))
}

/** The browser for the tests: from KAVRO_CHROMIUM, the machine, or (as root on Debian) its package. */
export function findChromium(): string {
  const chosen = process.env.KAVRO_CHROMIUM ?? installed()
  if (chosen !== undefined) return chosen
  if (onPath('apt-get') !== undefined && process.getuid?.() === 0) {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit', env })
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium'], { stdio: 'inherit', env })
    const fresh = installed()
    if (fresh !== undefined) return fresh
  }
  throw new Error(
    'The browser tests need Chromium or Chrome: install one, or name its program in KAVRO_CHROMIUM.',
  )
}
