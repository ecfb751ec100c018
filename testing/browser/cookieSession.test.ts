import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, describe, expect } from 'vitest'
import { importWithApp } from '../appModule'
import { buildBrowserPage } from '../data/buildBrowserPage'
import type { Service } from '../service/server'
import type { PageCommands } from '../sync/browserPage'
import { addAccount, eventually, PASSWORD, signedIn } from '../sync/household'
import { test as base } from './app'
import { serveBuild } from './serve'

// The browser edition's session and data, with the browser's own cookie and over real HTTP.

const APP = fileURLToPath(new URL('../sync/browserPage.ts', import.meta.url))
const REFRESH = '/auth/web/refresh'
const CRASH_SERVICE = 'http://crashes.test'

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
})
afterAll(async () => {
  site.close()
  await service.close()
  await rm(folder, { recursive: true })
})
afterEach(() => service.control.clearFaults())

/** `openTab` opens the app without its screens; the tabs of a test share one profile. */
const test = base.extend<{ openTab: () => Promise<Page> }>({
  openTab: async ({ openApp }, use) => {
    const { context } = await openApp({ baseURL: site.url, path: 'about:blank' })
    const env = {
      EXPO_OS: 'web',
      EXPO_PUBLIC_KAVRO_API_URL: service.url,
      EXPO_PUBLIC_KAVRO_SYNC_URL: service.url,
      EXPO_PUBLIC_KAVRO_SENTRY_DSN: `${CRASH_SERVICE.replace('//', `//${'a'.repeat(32)}@`)}/1`,
    }
    await context.addInitScript((env) => Object.assign(globalThis, { process: { env } }), env)
    await use(async () => {
      const page = await context.newPage()
      await page.goto('/')
      return page
    })
  },
})

type Command = [name: keyof PageCommands, ...args: unknown[]]

/** Has a tab do something, as its screens would. */
const run = (page: Page, ...[name, ...args]: Command): Promise<unknown> =>
  page.evaluate(`${name}(...${JSON.stringify(args)})`)

/** The same for what ends with a fresh page. */
const leaveBy = (page: Page, ...command: Command) =>
  Promise.all([page.waitForEvent('load'), run(page, ...command).catch(() => {})])

const faultMet = () => eventually(async () => expect(service.control.faultsLeft()).toBe(0))

function createAccount(name: string): string {
  const email = `${name}@kavro.test`
  service.control.createAccount({ email, password: PASSWORD })
  return email
}

test('a browser holds the data of whoever is signed in, and of nobody else', async ({
  openTab,
}) => {
  const email = createAccount('ann')
  const phone = await signedIn(service, 'phone', email)
  await addAccount(phone, 'Cash')

  const page = await openTab()
  const start = () => run(page, 'bootstrapData')
  expect(await start()).toBe('awaiting-account')
  await leaveBy(page, 'signIn', email, PASSWORD)
  expect(await start()).toBe('awaiting-account')
  const accounts = () => run(page, 'query', 'SELECT name FROM accounts ORDER BY name')
  await eventually(async () => expect(await accounts()).toEqual([{ name: 'Cash' }]))

  await page.reload()
  expect(await start()).toBe('local')
  await run(page, 'query', "UPDATE accounts SET name = 'Renamed', updated_at = '2100-01-01'")
  const onPhone = () => phone.run('query', 'SELECT name FROM accounts')
  await eventually(async () => expect(await onPhone()).toEqual([{ name: 'Renamed' }]))

  const owner = await run(page, 'owner')
  await run(page, 'chooseScope', { kind: 'space', spaceId: 'home' }, 'Home')
  await page.evaluate('localStorage["kavro.agreement.card.ann.home.2026-12-01"] = "1"')
  await leaveBy(page, 'signOut')
  expect(await start()).toBe('awaiting-account')
  expect(await accounts()).toEqual([])
  const notes = JSON.stringify(await run(page, 'notes'))
  expect(notes).toContain('kavro.usage-stats-consent')
  expect(['Home', 'card', String(owner)].filter((text) => notes.includes(text))).toEqual([])
  await phone.close()
})

describe('a sign-out that its page doesn’t see through', () => {
  const LOGOUT = '/auth/web/logout'
  const accounts = (page: Page) => run(page, 'query', 'SELECT name FROM accounts')
  const noted = (page: Page, name: string) =>
    page.evaluate((key) => localStorage.getItem(key), name)

  /** A tab whose user is signed in and has an account; the same again for a tab that was signed out. */
  async function signInWithData(page: Page, email: string): Promise<void> {
    await run(page, 'bootstrapData')
    await leaveBy(page, 'signIn', email, PASSWORD)
    await run(page, 'bootstrapData')
    await eventually(async () => expect(await run(page, 'listAccountGroups')).toHaveLength(1))
    await page.evaluate(`listAccountGroups().then(([{ id }]) =>
      createAccount({ groupId: id, name: 'Cash', type: 'cash', currency: 'EUR' }))`)
  }

  async function expectErased(page: Page): Promise<void> {
    expect(await run(page, 'bootstrapData')).toBe('awaiting-account')
    expect(await accounts(page)).toEqual([])
  }

  /** Holds the database's file for a second, as the worker of a page that was just left may. */
  const holdFile = (page: Page) =>
    page.evaluate(async () => {
      const work = async () => {
        const folder = await navigator.storage.getDirectory()
        const file = await folder.getFileHandle('kavro.db', { create: true })
        const take = (): Promise<{ close(): void }> =>
          // The types know it only in workers.
          Reflect.get(file, 'createSyncAccessHandle').call(file).catch(take)
        const held = await take()
        postMessage('held')
        setTimeout(() => held.close(), 1000)
      }
      const worker = new Worker(URL.createObjectURL(new Blob([`(${work})()`])))
      await new Promise((resolve) => worker.addEventListener('message', resolve))
    })

  test('is finished by the next start when the tab was closed during the erasure', async ({
    openTab,
  }) => {
    const page = await openTab()
    service.control.fault({ path: '/crud', answer: 'silent', times: 100 })
    await signInWithData(page, createAccount('dora'))
    await page.evaluate('void signOut()')
    await eventually(async () => expect(await run(page, 'isAuthenticated')).toBe(false))
    await page.reload()
    await holdFile(page)
    await expectErased(page)
  })

  test('takes the data at the next start, and the cookie once the service answers', async ({
    openTab,
  }) => {
    const page = await openTab()
    const email = createAccount('ella')
    await signInWithData(page, email)
    service.control.fault({ path: LOGOUT, status: 503, times: 2 })
    await expect(run(page, 'signOut')).rejects.toThrow('server')
    await page.reload()
    await expectErased(page)
    await faultMet()
    await page.evaluate('dispatchEvent(new Event("online"))')
    await eventually(async () => expect(await noted(page, 'kavro.web.logout-owed')).toBeNull())
    await run(page, 'login', { email, password: PASSWORD })
    expect(await run(page, 'listSessions')).toHaveLength(1)
  })

  test('ends by itself once the service can be reached', async ({ openTab }) => {
    const page = await openTab()
    await signInWithData(page, createAccount('finn'))
    service.control.fault({ path: LOGOUT, status: 503 })
    await expect(run(page, 'signOut')).rejects.toThrow('server')
    await Promise.all([
      page.waitForEvent('load'),
      page.evaluate('dispatchEvent(new Event("online"))'),
    ])
    await expectErased(page)
  })

  test('is forgotten when the user goes on instead', async ({ openTab }) => {
    const page = await openTab()
    await signInWithData(page, createAccount('gina'))
    service.control.fault({ path: LOGOUT, status: 503 })
    await expect(run(page, 'signOut')).rejects.toThrow('server')
    service.control.fault({ path: '/crud', answer: 'silent', times: 100 })
    await run(page, 'query', "UPDATE accounts SET name = 'Kept', updated_at = '2100-01-01'")
    await eventually(async () => expect(await noted(page, 'kavro.signed-out-intent')).toBeNull())
    service.control.fault({ path: REFRESH, status: 503 })
    await page.reload()
    expect(await run(page, 'bootstrapData')).toBe('local')
    expect(await accounts(page)).toEqual([{ name: 'Kept' }])
  })
})

test('a session outlives expired tokens, lost answers and restarts', async ({ openTab }) => {
  const page = await openTab()
  await page.clock.install()
  await run(page, 'startSession')
  const email = 'bea@kavro.test'
  const order = { email, password: PASSWORD, mainCurrency: 'EUR', locale: 'en' }
  expect(await run(page, 'register', order)).toEqual({ kind: 'code-sent' })
  await run(page, 'confirmRegistration', email, service.control.mails({ email })[0]?.code)

  const load = () => run(page, 'listSessions')
  const loaded = expect.objectContaining({ length: 1 })
  service.control.expireAccessTokens()
  expect(await load()).toEqual(loaded)

  /** Spends the cookie, and leaves the app without the answer that brings the next one. */
  async function rotateUnanswered() {
    service.control.expireAccessTokens()
    service.control.fault({ path: REFRESH, answer: 'silent' })
    const outcome = load().catch(String)
    await faultMet()
    return { outcome }
  }
  const { outcome } = await rotateUnanswered()
  await page.clock.fastForward(15_000)
  expect(await outcome).toContain('network')
  expect(await load()).toEqual(loaded)

  await rotateUnanswered()
  await page.reload()
  expect(await run(page, 'startSession')).toBe(email)
  expect(await load()).toEqual(loaded)
})

test('only whom a browser may remember can start without the service', async ({ openTab }) => {
  const page = await openTab()
  const credentials = { email: createAccount('ida'), password: PASSWORD }
  const startUnanswered = async () => {
    service.control.fault({ path: REFRESH, status: 503 })
    await page.reload()
    return run(page, 'startSession')
  }
  await run(page, 'startSession')
  await run(page, 'login', credentials)
  await page.reload()
  await run(page, 'startSession')
  expect(await startUnanswered()).toBe(credentials.email)
  await run(page, 'login', credentials, { remember: false })
  await expect(startUnanswered()).rejects.toThrow('web boot')
})

test('a session that the service no longer knows ends, and the user is told why', async ({
  openTab,
}) => {
  const page = await openTab()
  await run(page, 'startSession')
  const email = createAccount('cid')
  const signIn = () => run(page, 'login', { email, password: PASSWORD })

  await signIn()
  service.control.fault({ path: '/auth/sessions', status: 401, times: 2 })
  await expect(run(page, 'listSessions')).rejects.toThrow('session_expired')
  expect(await run(page, 'signedOutNoticeShown')).toBe(true)

  await signIn()
  service.control.deleteAccount({ email })
  await expect(run(page, 'listSessions')).rejects.toThrow('account_deleted')
  await page.reload()
  expect(await run(page, 'startSession')).toBeNull()
  expect(await run(page, 'accountDeletedNoticeShown')).toBe(true)
  await run(page, 'acknowledgeAccountDeleted')
  await page.reload()
  expect(await run(page, 'startSession')).toBeNull()
  expect(await run(page, 'accountDeletedNoticeShown')).toBe(false)
})

test('two tabs refresh at once, and none takes the cookie from a newer sign-in', async ({
  openTab,
}) => {
  const [first, second] = await Promise.all([openTab(), openTab()])
  const [fay, gus] = [createAccount('fay'), createAccount('gus')]
  await run(first, 'startSession')
  await run(first, 'login', { email: fay, password: PASSWORD })
  expect(await run(second, 'startSession')).toBe(fay)

  service.control.expireAccessTokens()
  service.control.fault({ path: REFRESH, delayMs: 200 })
  await Promise.all([first, second].map((tab) => run(tab, 'listSessions')))
  expect(await run(first, 'listSessions')).toHaveLength(1)

  await Promise.all([first.reload(), second.reload()])
  service.control.fault({ path: REFRESH, delayMs: 500 })
  const starting = run(first, 'startSession')
  await faultMet()
  await run(second, 'initAuth')
  await leaveBy(second, 'signIn', gus, PASSWORD)
  await starting
  expect(await run(second, 'startSession')).toBe(gus)
})

test('a whole run leaves no secret in logs, crash reports or storage', async ({ openTab }) => {
  const page = await openTab()
  const email = 'hal@kavro.test'
  const secrets = [email, PASSWORD]
  const traces: string[] = []
  page.on('console', (line) => traces.push(line.text()))
  page.on('response', async (response) => {
    if (response.url().startsWith(`${service.url}/auth/`)) {
      secrets.push(...secretsIn(await response.json().catch(() => null)))
    }
  })
  await page.route(`${CRASH_SERVICE}/**`, (route) => {
    traces.push(route.request().postData() ?? '')
    return route.fulfill({ json: {} })
  })
  const start = async () => {
    await run(page, 'loadTelemetryConsent')
    await run(page, 'startTelemetry')
    await run(page, 'bootstrapData')
  }

  await start()
  const order = { email, password: PASSWORD, mainCurrency: 'EUR', locale: 'en' }
  await run(page, 'register', order)
  const code = service.control.mails({ email })[0]?.code ?? ''
  secrets.push(code)
  await run(page, 'confirmRegistration', email, code)
  await leaveBy(page, 'signIn', email, PASSWORD)
  await start()
  await eventually(async () => expect(await run(page, 'listAccountGroups')).toHaveLength(1))
  service.control.expireAccessTokens()
  await run(page, 'createMcpKeyRequest', 'Desk', true, PASSWORD)

  // A service may quote what the user typed.
  const refusal = { status: 500, body: { message: `${email}: ${PASSWORD}` } }
  service.control.fault({ path: '/auth/sessions', ...refusal })
  await run(page, 'loadSessions')
  service.control.fault({ path: '/auth/web/login', ...refusal })
  await page.evaluate('login({}).catch(reportRenderError)')
  await eventually(async () => expect(traces.join()).toContain('"type":"ApiError"'))

  // A browser knows its user by name, and nothing else of them.
  const user = await page.evaluate(() => {
    const note = localStorage.getItem('kavro.account.web_user')
    localStorage.removeItem('kavro.account.web_user')
    return JSON.parse(note ?? '{}')
  })
  expect(user).toEqual({ userId: expect.any(String), email })
  traces.push(...(await page.evaluate(storedTexts)))
  const found = (text: string) => {
    // A mailed code can stand in a longer number by chance.
    const alone = new RegExp(`(?<![\\d.])${text}(?!\\d)`)
    return traces.some((trace) => alone.test(trace))
  }
  expect(
    ['список не получен', 'kavro.account.web_db_owner', 'main_currency'].filter(found),
  ).toHaveLength(3)
  expect(secrets.length).toBeGreaterThan(6)
  expect(secrets.filter(found)).toEqual([])
})

/** Every secret that an answer hands out, however deep it lies. */
function secretsIn(answer: unknown): string[] {
  return Object.entries(Object(answer)).flatMap(([name, value]) => {
    if (typeof value !== 'string') return secretsIn(value)
    return /token|^key$/i.test(name) ? [value] : []
  })
}

/** Everything that the page has stored, the files of its database included. */
async function storedTexts(): Promise<string[]> {
  const texts = [JSON.stringify(localStorage), JSON.stringify(sessionStorage), document.cookie]
  // One that is written to meanwhile has to be read anew.
  const read = async (entry: FileSystemFileHandle): Promise<string> =>
    (await entry.getFile()).text().catch(() => read(entry))
  const folder = await navigator.storage.getDirectory()
  for await (const entry of folder.values()) {
    if (entry instanceof FileSystemFileHandle) texts.push(await read(entry))
  }
  return texts
}
