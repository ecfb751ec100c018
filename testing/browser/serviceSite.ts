import { execFileSync } from 'node:child_process'
import { statSync } from 'node:fs'
import type { BrowserContext } from 'playwright-core'
import { importWithApp } from '../appModule'
import type { Service } from '../service/server'
import { serveBuild } from './serve'

const FOLDER = 'dist/web-service'

// What each test's site puts in place of them.
const SERVICE_URL = 'http://localhost:4400'
const TRANSPORT = 'transport-of-the-test'
const OWN_URL = 'http://address-of-the-test'

const PASSWORD = 'long enough'

const madeAt = (folder: string) =>
  statSync(`${folder}/index.html`, { throwIfNoEntry: false })?.mtimeMs ?? 0

/** Builds the browser edition that has a service, unless it is newer than the plain one. */
export function buildWithService(): void {
  if (madeAt(FOLDER) > madeAt('dist/web')) return
  const env = {
    ...process.env,
    EXPO_PUBLIC_KAVRO_API_URL: SERVICE_URL,
    EXPO_PUBLIC_KAVRO_SYNC_URL: SERVICE_URL,
    EXPO_PUBLIC_KAVRO_WEB_ORIGIN: OWN_URL,
    EXPO_PUBLIC_KAVRO_WEB_TRANSPORT: TRANSPORT,
    EXPO_PUBLIC_KAVRO_GOOGLE_WEB_CLIENT_ID: 'client-of-the-tests',
    EXPO_PUBLIC_KAVRO_MCP_UI: '1',
  }
  const run = (program: string, ...args: string[]) =>
    execFileSync(program, args, { env, stdio: ['ignore', 'ignore', 'inherit'] })
  run(process.execPath, 'scripts/expo.mjs', 'export', '-p', 'web', '--output-dir', FOLDER)
  run('npx', 'tsx', 'scripts/contentPolicy.ts', FOLDER)
}

/** A stand-in service, and the address of the browser edition that talks to it. */
export type ServiceSite = Service & {
  appUrl: string
  /** Set to "device" before a page opens, the app keeps session and data as on a phone. */
  transport: 'cookie' | 'device'
  /** Gives a profile the cookie of a new account, as its sign-in would. */
  signIn(
    context: BrowserContext,
    email: string,
    account?: { emailVerified: boolean },
  ): Promise<void>
  /** The same for another profile of that account. */
  signInAgain(context: BrowserContext, email: string): Promise<void>
  /** Has every Google window of a profile come back with this person's word. */
  answerAsGoogle(context: BrowserContext, email: string): Promise<void>
}

/** Starts an empty service, with a site of its own. */
export async function openServiceSite(): Promise<ServiceSite> {
  const { startService } = await importWithApp<typeof import('../service/server')>(
    './testing/service/server.ts',
  )
  const files = await serveBuild(FOLDER, {
    edit: (text) =>
      text
        .replaceAll(SERVICE_URL, site.url)
        .replaceAll(OWN_URL, site.appUrl)
        .replaceAll(TRANSPORT, site.transport),
  })
  const service = await startService({ webOrigin: files.url })
  const site: ServiceSite = {
    ...service,
    appUrl: files.url,
    transport: 'cookie',
    async signIn(context, email, account) {
      service.control.createAccount({ email, password: PASSWORD, ...account })
      await site.signInAgain(context, email)
    },
    async signInAgain(context, email) {
      const answer = await context.request.post(`${service.url}/auth/web/login`, {
        headers: { 'x-kavro-csrf': '1' },
        data: { email, password: PASSWORD, remember: true },
      })
      if (!answer.ok()) throw new Error(`sign-in: ${answer.status()} ${await answer.text()}`)
    },
    async answerAsGoogle(context, email) {
      await context.unroute('https://accounts.google.com/**')
      await context.route('https://accounts.google.com/**', (route) => {
        const question = new URL(route.request().url()).searchParams
        const idToken = service.control.googleIdToken({ email, nonce: question.get('nonce') ?? '' })
        const answer = new URLSearchParams({
          state: question.get('state') ?? '',
          id_token: idToken,
        })
        const location = `${question.get('redirect_uri')}#${answer}`
        return route.fulfill({ status: 302, headers: { location } })
      })
    },
    async close() {
      files.close()
      await service.close()
    },
  }
  return site
}
