import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

// npx tsx scripts/contentPolicy.ts FOLDER
// Tells browsers what the page of an exported browser edition may run and whom it may talk to, so
// that a script from elsewhere could neither start nor send anything away.

/** The bundler takes settings from these files, too, the first one that has them. */
const SETTINGS = ['.env.production.local', '.env.local', '.env.production', '.env']

const originOf = (address: string): string[] => (address ? [new URL(address).origin] : [])

async function contentPolicy(page: string): Promise<string> {
  for (const file of SETTINGS) if (existsSync(file)) process.loadEnvFile(file)
  const settings = await import('../src/platform/buildSettings')
  const { API_BASE_URL, SYNC_SERVICE_URL, SENTRY_DSN } = settings
  const services = [API_BASE_URL, SYNC_SERVICE_URL, SENTRY_DSN].flatMap(originOf)
  const ownScripts = [...page.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, script = '']) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  )
  const rules = {
    'default-src': ["'self'"],
    // The database is WebAssembly.
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...ownScripts],
    // Components write their styles into the page.
    'style-src': ["'self'", "'unsafe-inline'"],
    'img-src': ["'self'", 'data:'],
    'connect-src': ["'self'", ...new Set(services)],
    'object-src': ["'none'"],
    'base-uri': ["'none'"],
    'form-action': ["'self'"],
  }
  return Object.entries(rules)
    .map(([name, sources]) => [name, ...sources].join(' '))
    .join('; ')
}

async function writePolicy(build: string): Promise<void> {
  const file = join(build, 'index.html')
  const page = readFileSync(file, 'utf8')
  const charset = '<meta charset="utf-8">'
  if (!page.includes(charset)) throw new Error(`${file}: no place for the content policy`)
  const policy = `<meta http-equiv="Content-Security-Policy" content="${await contentPolicy(page)}">`
  writeFileSync(file, page.replace(charset, `${charset}\n    ${policy}`))
}

const [build = 'dist/web'] = process.argv.slice(2)
writePolicy(build)
