import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, expect } from 'vitest'
import { importWithApp } from '../appModule'
import { buildBrowserPage } from '../data/buildBrowserPage'
import type { Service } from '../service/server'
import { addAccount, eventually, signedIn } from '../sync/household'
import { test } from './app'
import { serveBuild } from './serve'

const APP = fileURLToPath(new URL('../sync/browserPage.ts', import.meta.url))
const account = { email: 'ann@kavro.test', password: 'long enough' }

let folder: string
let site: Awaited<ReturnType<typeof serveBuild>>
let service: Service

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavro-page-'))
  await buildBrowserPage(folder, APP)
  site = await serveBuild(folder)
  const { startService } = await importWithApp<typeof import('../service/server')>(
    './testing/service/server.ts',
  )
  service = await startService({ webOrigin: site.url, rateDays: 1 })
  service.control.createAccount(account)
})
afterAll(async () => {
  site.close()
  await service.close()
  await rm(folder, { recursive: true })
})

test('a browser holds the data of whoever is signed in, and of nobody else', async ({
  openApp,
}) => {
  const phone = await signedIn(service, 'phone', account.email)
  await addAccount(phone, 'Cash')

  const { page } = await openApp({ baseURL: site.url, path: '/page.js' })
  const env = { EXPO_PUBLIC_KAVRO_API_URL: service.url, EXPO_PUBLIC_KAVRO_SYNC_URL: service.url }
  await page.addInitScript((settings) => {
    Object.assign(globalThis, { process: { env: { EXPO_OS: 'web', ...settings } } })
  }, env)
  await page.goto('/')
  const start = () => page.evaluate('bootstrapData()')
  const leaveBy = (action: string) =>
    Promise.all([page.waitForEvent('load'), page.evaluate(action).catch(() => {})])

  expect(await start()).toBe('awaiting-account')
  await leaveBy(`signIn('${account.email}', '${account.password}')`)
  expect(await start()).toBe('awaiting-account')
  const accounts = () => page.evaluate('query("SELECT name FROM accounts ORDER BY name")')
  await eventually(async () => expect(await accounts()).toEqual([{ name: 'Cash' }]))

  await page.reload()
  expect(await start()).toBe('local')
  await page.evaluate(`query("UPDATE accounts SET name = 'Renamed', updated_at = '2100-01-01'")`)
  const onPhone = () => phone.run('query', 'SELECT name FROM accounts')
  await eventually(async () => expect(await onPhone()).toEqual([{ name: 'Renamed' }]))

  await leaveBy('signOut()')
  expect(await start()).toBe('awaiting-account')
  expect(await accounts()).toEqual([])
  await phone.close()
})
