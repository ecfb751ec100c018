import { execFileSync } from 'node:child_process'
import { statSync } from 'node:fs'
import type { BrowserContext } from 'playwright-core'
import { importWithApp } from '../appModule'
import type { Service } from '../service/server'
import { serveBuild } from './serve'

const FOLDER = 'dist/web-service'

/** Stands in the build for the address of whichever service a test starts. */
const SERVICE_URL = 'http://localhost:4400'

const madeAt = (folder: string) =>
  statSync(`${folder}/index.html`, { throwIfNoEntry: false })?.mtimeMs ?? 0

/** Builds the browser edition that has a service, unless it is newer than the plain one. */
export function buildWithService(): void {
  if (madeAt(FOLDER) > madeAt('dist/web')) return
  const env = {
    ...process.env,
    EXPO_PUBLIC_KAVRO_API_URL: SERVICE_URL,
    EXPO_PUBLIC_KAVRO_SYNC_URL: SERVICE_URL,
  }
  const args = ['scripts/expo.mjs', 'export', '-p', 'web', '--output-dir', FOLDER]
  execFileSync(process.execPath, args, { env, stdio: ['ignore', 'ignore', 'inherit'] })
}

/** A stand-in service, and the address of the browser edition that talks to it. */
export type ServiceSite = Service & {
  appUrl: string
  /** Gives a profile the cookie of a new account, as its sign-in would. */
  signIn(context: BrowserContext, email: string): Promise<void>
}

/** Starts an empty service, with a site of its own. */
export async function openServiceSite(): Promise<ServiceSite> {
  const { startService } = await importWithApp<typeof import('../service/server')>(
    './testing/service/server.ts',
  )
  let url = ''
  const site = await serveBuild(FOLDER, (script) => script.replaceAll(SERVICE_URL, url))
  const service = await startService({ webOrigin: site.url })
  url = service.url
  return {
    ...service,
    appUrl: site.url,
    async signIn(context, email) {
      const password = 'long enough'
      service.control.createAccount({ email, password })
      const answer = await context.request.post(`${url}/auth/web/login`, {
        headers: { 'x-kavro-csrf': '1' },
        data: { email, password, remember: true },
      })
      if (!answer.ok()) throw new Error(`sign-in: ${answer.status()} ${await answer.text()}`)
    },
    async close() {
      site.close()
      await service.close()
    },
  }
}
