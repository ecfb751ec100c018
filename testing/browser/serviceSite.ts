import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { statSync } from 'node:fs'
import type { Control } from '../service/control'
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

export type ServiceSite = {
  /** Where the browser edition that talks to this service is. */
  appUrl: string
  /** Does something behind the service's back. */
  control<Name extends keyof Control>(
    name: Name,
    ...input: Parameters<Control[Name]>
  ): Promise<ReturnType<Control[Name]>>
  /** Ends the service, as if the network to it were gone. */
  stop(): Promise<void>
  close(): Promise<void>
}

/** Starts an empty stand-in service, with a site of its own for its browser edition. */
export async function openServiceSite(): Promise<ServiceSite> {
  let url = ''
  const site = await serveBuild(FOLDER, (script) => script.replaceAll(SERVICE_URL, url))
  const service = spawn(process.execPath, ['--import', 'tsx', 'testing/service/main.ts'], {
    env: { ...process.env, KAVRO_SERVICE_PORT: '0', KAVRO_WEB_ORIGIN: site.url },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  url = await addressOf(service)

  async function stop() {
    if (service.exitCode !== null || service.signalCode !== null) return
    const ended = once(service, 'exit')
    service.kill()
    await ended
  }

  return {
    appUrl: site.url,
    async control(name, ...[input]) {
      const body = input && JSON.stringify(input)
      const answer = await fetch(`${url}/control/${name}`, {
        method: 'POST',
        ...(body && { body }),
      })
      const text = await answer.text()
      if (!answer.ok) throw new Error(`control ${name}: ${answer.status} ${text}`)
      return text === '' ? undefined : JSON.parse(text)
    },
    stop,
    async close() {
      await stop()
      site.close()
    },
  }
}

/** The service tells its address once it listens. */
async function addressOf(service: ChildProcess): Promise<string> {
  for await (const text of service.stdout?.iterator({ destroyOnReturn: false }) ?? []) {
    const address = String(text).match(/http:\/\/localhost:\d+/)
    if (address) return address[0]
  }
  throw new Error('the stand-in service did not start')
}
