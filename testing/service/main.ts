/*
 * Starts the service, builds the browser edition against its addresses, serves that build and
 * prints mails to the console. The order is fixed: the build needs the URLs that the running
 * service reports.
 */
import { execSync } from 'node:child_process'
import { serveBuild } from '../browser/serve'
import { CONTROL_PATH } from './control'
import type { Mail } from './mailbox'
import { startService } from './server'

// Kavro with accounts, for anyone to try: the service, and the browser edition that talks to it.

const { KAVRO_PORT = '8080', KAVRO_SERVICE_PORT = '4400' } = process.env

async function main(): Promise<void> {
  const webOrigin = `http://localhost:${KAVRO_PORT}`
  const { url, syncUrl } = await startService({
    port: Number(KAVRO_SERVICE_PORT),
    webOrigin,
    onMail: showMail,
  })
  const settings = {
    EXPO_PUBLIC_KAVRO_API_URL: url,
    EXPO_PUBLIC_KAVRO_SYNC_URL: syncUrl,
    EXPO_PUBLIC_KAVRO_WEB_ORIGIN: webOrigin,
  }
  // Blocks this process until the build ends, so the service answers no requests meanwhile.
  // `settings` comes last and wins over variables of the same name.
  execSync('npm run build', { stdio: 'inherit', env: { ...process.env, ...settings } })
  const site = await serveBuild('dist/web', { port: Number(KAVRO_PORT) })
  console.log(`
Open ${site.url} and create an account: any address will do, its mails arrive here.
Everything is forgotten when you press Ctrl+C. ${url}${CONTROL_PATH} takes orders, see testing/service.
`)
}

function showMail({ to, kind, code, link }: Mail): void {
  const time = new Date().toLocaleTimeString()
  // A mail without code or link leaves no stray separators, as `filter` drops the missing parts.
  console.log([`${time}  Mail to ${to} (${kind})`, code, link].filter(Boolean).join(': '))
}

main().catch((error: unknown) => {
  console.error(error)
  process.exit(1)
})
