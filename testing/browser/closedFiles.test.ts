import type { BrowserContext, Page } from 'playwright-core'
import { expect, inject } from 'vitest'
import { letTabsHide, outOfSight, test, withoutPrivateFiles } from './app'
import { WITHOUT_APP } from './storedData'

// An iPhone may end the process that holds a browser's files, and closes them all for the page.

/** Lets `closeFiles` close what the page has open, as its browser would. */
async function letFilesClose(context: BrowserContext) {
  await context.addInitScript(noteDatabases)
  await context.route('**/@powersync/worker.js', async (route) => {
    const answer = await route.fetch()
    const body = `${await answer.text()}\n{${NOTE_FILES}}(${noteDatabases})()`
    await route.fulfill({ response: answer, body })
  })
}

// Only workers have such files, so it is no function for a page's compiler.
const NOTE_FILES = `
  const open = []
  const create = FileSystemFileHandle.prototype.createSyncAccessHandle
  FileSystemFileHandle.prototype.createSyncAccessHandle = async function () {
    const handle = await create.call(this)
    open.push(handle)
    return handle
  }
  new BroadcastChannel('close-files').onmessage = () => {
    for (const handle of open.splice(0)) handle.close()
    new BroadcastChannel('files-closed').postMessage(null)
  }
  // What is asked of a closed database gets no answer, and no more comes of it.
  addEventListener('unhandledrejection', (event) => event.preventDefault())
`

function noteDatabases() {
  const open: IDBDatabase[] = []
  let isLost = false
  const connect = IDBFactory.prototype.open
  IDBFactory.prototype.open = function (...names) {
    // Safari's engine gives the same window no other connection.
    if (isLost) throw new DOMException('Connection to Indexed Database server lost', 'UnknownError')
    const request = connect.apply(this, names)
    request.addEventListener('success', () => open.push(request.result))
    return request
  }
  new BroadcastChannel('close-files').onmessage = () => {
    isLost = true
    for (const database of open.splice(0)) {
      database.close()
      database.dispatchEvent(new Event('close'))
      // The app may end its worker over this before that one hears of anything.
      new BroadcastChannel('files-closed').postMessage(null)
    }
  }
}

const closeFiles = (page: Page) =>
  page.evaluate(
    () =>
      new Promise((closed) => {
        new BroadcastChannel('files-closed').onmessage = closed
        new BroadcastChannel('close-files').postMessage(null)
      }),
  )

const comeBack = (page: Page) =>
  page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))

async function saveAccount(page: Page, name: string) {
  await page.getByTestId('account-name').fill(name)
  await page.getByTestId('account-save').click()
  await page.getByTestId('account-save').waitFor({ state: 'detached' })
}

async function addAccount(page: Page, name: string) {
  await page.goto('/account/new')
  await saveAccount(page, name)
}

test.for([
  { place: 'a file of its own', returns: true },
  { place: 'a file of its own', returns: false },
  { place: 'IndexedDB', returns: true },
])(
  'a half-filled form is saved after the browser closed $place, seen again first: $returns',
  async ({ place, returns }, { openApp }) => {
    const { page, context } = await openApp({ path: WITHOUT_APP, serviceWorkers: 'block' })
    await letFilesClose(context)
    if (place === 'IndexedDB') await withoutPrivateFiles(page)
    await page.goto('/account/new')
    await page.getByTestId('account-name').fill('Travel')
    await closeFiles(page)
    if (returns) await comeBack(page)
    await page.getByTestId('account-balance').fill('100')
    expect(await page.getByTestId('account-name').inputValue()).toBe('Travel')
    await page.getByTestId('account-save').click()
    await page.getByTestId('account-save').waitFor({ state: 'detached' })

    await page.goto('/')
    await expect.poll(() => page.getByText('Travel').count()).toBe(1)
  },
)

test('changes go to the service and come from it also after that', async ({
  openApp,
  openSignedIn,
  service,
}) => {
  const { page, context } = await openSignedIn('anna@kavro.test')
  await letFilesClose(context)
  await page.goto('/')
  await page.getByTestId('tabs-root').waitFor()
  await closeFiles(page)
  await comeBack(page)

  const other = await openApp({ baseURL: service.appUrl, path: WITHOUT_APP })
  await service.signInAgain(other.context, 'anna@kavro.test')
  await addAccount(other.page, 'Boat')
  await page.getByText('Boat').waitFor()

  await page.getByTestId('accounts-add').click()
  await saveAccount(page, 'Car')
  const names = () => service.control.rows({ table: 'accounts' }).map(({ name }) => name)
  await expect.poll(names).toEqual(['Boat', 'Car'])
})

test('a file that does not open again is told like a failed start', async ({ openApp }) => {
  const { page, context } = await openApp({ path: WITHOUT_APP, serviceWorkers: 'block' })
  await letFilesClose(context)
  await addAccount(page, 'Travel')
  const worker = '**/@powersync/worker.js'
  await page.route(worker, (route) => route.abort())
  await closeFiles(page)
  await comeBack(page)
  const retry = page.getByRole('button', { name: 'Try again' })
  await retry.waitFor()
  await page.unroute(worker)
  await retry.click()
  await page.getByText('Travel').waitFor()
})

test('a tab whose file does not open again keeps the data from no other', async ({ openApp }) => {
  const { page, context } = await openApp({ path: WITHOUT_APP, serviceWorkers: 'block' })
  await letFilesClose(context)
  await letTabsHide(context)
  await addAccount(page, 'Travel')
  await page.route('**/@powersync/worker.js', (route) => route.abort())
  await closeFiles(page)
  await comeBack(page)
  await page.getByRole('button', { name: 'Try again' }).waitFor()
  await outOfSight(page)
  const second = await context.newPage()
  await second.goto('/')
  await second.getByText('Travel').waitFor()
})

test('what a full disk refused is saved once there is room', async ({ openApp }) => {
  const { page, context } = await openApp({ path: '/account/new' })
  await page.getByTestId('account-name').fill('Travel')
  const settings = await context.newCDPSession(page)
  const origin = inject('appUrl')
  await settings.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await page.getByTestId('account-save').click()
  await page.getByText('Could not save').waitFor()
  await settings.send('Storage.overrideQuotaForOrigin', { origin })
  await page.getByTestId('account-save').click()
  await page.getByTestId('account-save').waitFor({ state: 'detached' })
  await page.goto('/')
  await expect.poll(() => page.getByText('Travel').count()).toBe(1)
})
