import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Page } from 'playwright-core'
import { describe, expect, inject } from 'vitest'
import { importWithApp } from '../appModule'
import { FIRST_START, test, withoutPrivateFiles } from './app'
import { storeDatabase, WITHOUT_APP } from './storedData'

// The screens that stand in place of the app, each brought up by what is really wrong.

const app = (page: Page) => page.getByTestId('tabs-root').waitFor()
const retry = (page: Page) => page.getByRole('button', { name: 'Try again' }).click()

describe.concurrent('without a service', () => {
  test.for([
    { press: ['consent-allow'], crash: 'granted' },
    { press: ['consent-customize', 'consent-save'], crash: null },
    { press: ['consent-customize', 'consent-crash', 'consent-save'], crash: 'denied' },
  ])(
    'the first start asks about crash reports: $press',
    async ({ press, crash }, { openApp, expect }) => {
      const { page } = await openApp(FIRST_START)
      for (const id of press) await page.getByTestId(id).click()
      await app(page)
      const choices = () =>
        page.evaluate(() => [
          localStorage.getItem('kavro.crash-reports-consent'),
          localStorage.getItem('kavro.usage-stats-consent'),
        ])
      await expect.poll(choices).toEqual([crash, 'denied'])
    },
  )

  test('the app asks for its own files and for nothing else', async ({ openApp }) => {
    const { page, context } = await openApp({ ...FIRST_START, path: 'about:blank' })
    const asked: string[] = []
    context.on('request', (request) => {
      if (!request.isNavigationRequest()) asked.push(request.url())
    })
    page.on('websocket', (socket) => asked.push(socket.url()))
    await page.clock.install()
    await page.goto('/')
    await page.getByTestId('consent-allow').click()
    await app(page)
    await page.clock.fastForward('01:00:00')
    for (const path of ['/transactions', '/sessions', '/login', '/']) await page.goto(path)
    await app(page)

    const isOwnFile = (url: string) =>
      url.startsWith(inject('appUrl')) && existsSync(join('dist/web', new URL(url).pathname))
    expect(asked.filter(isOwnFile)).not.toEqual([])
    expect(asked.filter((url) => !isOwnFile(url))).toEqual([])
  })

  test('a script from elsewhere neither runs nor sends anything away', async ({ openApp }) => {
    const { page, context } = await openApp()
    await app(page)
    // Its refusals are no fault of the page.
    context.removeAllListeners('console')
    const refused = page.evaluate(async () => {
      const rules: string[] = []
      const bothRefused = new Promise<void>((resolve) => {
        document.addEventListener('securitypolicyviolation', ({ effectiveDirective }) => {
          if (rules.push(effectiveDirective) === 2) resolve()
        })
      })
      const script = document.createElement('script')
      script.textContent = 'document.title = "run"'
      document.head.append(script)
      fetch('https://elsewhere.test/').catch(() => {})
      await bothRefused
      return [document.title, ...rules]
    })
    expect(await refused).toEqual([
      expect.not.stringMatching('run'),
      'script-src-elem',
      'connect-src',
    ])
  })

  test('the app doesn’t start in a frame, which another site could lay its own buttons over', async ({
    openApp,
  }) => {
    const { page, context } = await openApp({ path: WITHOUT_APP })
    const limits = 'sandbox="allow-scripts allow-same-origin"'
    await page.setContent(`<iframe ${limits} src="${inject('appUrl')}"></iframe>`)
    const root = page.frameLocator('iframe').locator('#root')
    await root.waitFor({ state: 'attached' })
    // By the time of its first screen, a page of its own has taken longer than the frame.
    const own = await context.newPage()
    await own.goto('/')
    await app(own)
    expect(await root.innerHTML()).toBe('')
  })

  test('a browser without locks is refused', async ({ openApp }) => {
    const { page } = await openApp({ path: WITHOUT_APP })
    await page.addInitScript(() => Reflect.deleteProperty(Navigator.prototype, 'locks'))
    await page.goto('/')
    await page.getByTestId('boot-unsupported').waitFor()
  })

  test('a browser that can keep nothing says so', async ({ openApp }) => {
    const { page } = await openApp({ path: WITHOUT_APP })
    await withoutPrivateFiles(page)
    await page.addInitScript(() => {
      IDBFactory.prototype.open = () => {
        throw new DOMException('', 'SecurityError')
      }
    })
    await page.goto('/')
    await page.getByRole('heading', { name: "This browser can't keep your data" }).waitFor()
  })

  test('a broken database can be tried again', async ({ openApp }) => {
    const { page } = await openApp({ path: WITHOUT_APP })
    await storeDatabase(page, 'package.json')
    await page.goto('/')
    await page.getByText("Couldn't load your data.").waitFor()
    await page.evaluate(async () => {
      const folder = await navigator.storage.getDirectory()
      await folder.removeEntry('kavro.db')
    })
    await retry(page)
    await app(page)
  })

  test('a database whose program doesn’t arrive can be tried again', async ({ openApp }) => {
    const { page } = await openApp({ path: WITHOUT_APP, serviceWorkers: 'block' })
    await page.route('**/worker.js', (route) => route.fulfill({ status: 503 }))
    await page.goto('/')
    await retry(page)
    await page.getByText("Couldn't load your data.").waitFor()
    await page.unroute('**/worker.js')
    await retry(page)
    await app(page)
  })

  test('nobody’s data is shown while two owners are possible', async ({ openApp }) => {
    const folder = mkdtempSync(join(tmpdir(), 'kavro-gates-'))
    const file = join(folder, 'device.db')
    const { writeDeviceFile } = await importWithApp<typeof import('../data/deviceFile')>(
      './testing/data/deviceFile.ts',
    )
    await writeDeviceFile(file)
    const device = new Database(file)
    const addStranger = `INSERT INTO ps_data__user_settings (id, data)
      SELECT 'stranger', json_set(data, '$.user_id', 'stranger') FROM ps_data__user_settings`
    device.prepare(addStranger).run([])
    device.close()

    const { page } = await openApp({ path: WITHOUT_APP })
    await storeDatabase(page, file)
    rmSync(folder, { recursive: true })
    await page.goto('/')
    await page.getByText(/^Account -, foreign owners: .+, stranger$/).waitFor()
    await retry(page)
    await page.getByTestId('boot-owner-unknown').waitFor()
  })
})

describe.concurrent('with a service', { timeout: 120_000 }, () => {
  test('someone signed out sees the sign-in, and join links', async ({ openApp, service }) => {
    const { page } = await openApp({ baseURL: service.appUrl, path: '/join#code=ABCD-EFGH' })
    await page.getByTestId('join-link-login').waitFor()
    await page.goto('/transactions')
    await page.waitForURL('**/login')
  })

  test('a service that does not answer leaves the data alone', async ({
    openSignedIn,
    service,
  }) => {
    const { page } = await openSignedIn('anna@kavro.test')
    service.control.fault({ path: '/auth/web/refresh', status: 503 })
    await page.goto('/')
    await page.getByTestId('boot-offline').waitFor()
    await retry(page)
    await app(page)
  })

  test('a deleted account is told of, and its data erased', async ({ openSignedIn, service }) => {
    const { page } = await openSignedIn('anna@kavro.test')
    await page.goto('/')
    await app(page)
    await page.evaluate(() => {
      FileSystemDirectoryHandle.prototype.removeEntry = () => Promise.reject(new Error('in use'))
    })
    service.control.deleteAccount({ email: 'anna@kavro.test' })
    service.control.breakStreams()
    // The browser refuses to delete the file, so nobody gets in before the next page has done it.
    await page.getByTestId('boot-wipe-failed').getByRole('button').click()
    await page.getByTestId('account-deleted-ok').click()
    await page.waitForURL('**/login')
  })
})
