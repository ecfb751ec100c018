import {
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Page,
} from 'playwright-core'
import { test as base, inject } from 'vitest'
import type { DeviceOptions } from '../data/deviceFile'
import { openServiceSite, type ServiceSite } from './serviceSite'
import { storeDevice, WITHOUT_APP } from './storedData'

export type AppOptions = BrowserContextOptions & {
  path?: string
  /** What the device holds already; by default the app starts for the first time. */
  device?: DeviceOptions
  /** How presses follow each other for the app: by default at a pace at which people can read. */
  presses?: 'unhurried' | 'as they come'
}

type OpenedApp = { page: Page; context: BrowserContext }
export type OpenApp = (options?: AppOptions) => Promise<OpenedApp>

const PHONE = { width: 390, height: 844 }

/** A device whose user has answered the first start's question; `FIRST_START` is one who hasn't. */
const answered = (origin: string) => ({
  cookies: [],
  origins: [{ origin, localStorage: [{ name: 'kavro.usage-stats-consent', value: 'denied' }] }],
})

export const FIRST_START = { storageState: { cookies: [], origins: [] } }

/**
 * `openApp` opens the browser edition in a fresh profile. Every problem the page reports
 * (an uncaught error, something that its content policy forbids) fails the test that caused it.
 *
 * `service` is a stand-in service of the test's own; `openApp({ baseURL: service.appUrl })` opens
 * the edition that talks to it. `openSignedIn` does so for a new account, and leaves it to the test
 * which page the app starts with.
 */
export const test = base.extend<{
  openApp: OpenApp
  openSignedIn: (email: string) => Promise<OpenedApp>
  service: ServiceSite
}>({
  // biome-ignore lint/correctness/noEmptyPattern: Vitest reads the needed fixtures from the pattern
  openApp: async ({}, use) => {
    const browser = await chromium.connect(inject('browserEndpoint'))
    const faults: string[] = []
    await use(async ({ path = '/', device, baseURL = inject('appUrl'), ...options } = {}) => {
      const { presses = 'unhurried', ...settings } = options
      const context = await browser.newContext({
        viewport: PHONE,
        locale: 'en-US',
        // Sheets stand in their place at once: a press could miss what still moves.
        reducedMotion: 'reduce',
        baseURL,
        storageState: answered(baseURL),
        ...settings,
      })
      context.on('weberror', (fault) => faults.push(String(fault.error())))
      context.on('console', (line) => {
        if (line.text().includes('Content Security Policy')) faults.push(line.text())
      })
      if (presses === 'unhurried') await context.addInitScript(unhurryPresses)
      const page = await context.newPage()
      if (device) {
        await page.goto(WITHOUT_APP)
        await storeDevice(page, device)
      }
      await page.goto(path)
      return { page, context }
    })
    await browser.close()
    if (faults.length > 0) throw new Error(`the page reported: ${faults.join('; ')}`)
  },

  openSignedIn: async ({ openApp, service }, use) => {
    await use(async (email) => {
      const opened = await openApp({ baseURL: service.appUrl, path: WITHOUT_APP })
      await service.signIn(opened.context, email)
      return opened
    })
  },

  // biome-ignore lint/correctness/noEmptyPattern: as above
  service: async ({}, use) => {
    const service = await openServiceSite()
    await use(service)
    await service.close()
  },
})

/**
 * Tests press what has come up sooner than anybody could, and the app takes that for the second half
 * of a double press. Puts a second between one press and the next, for whoever asks an event.
 */
function unhurryPresses() {
  let seconds = 0
  const tell = (event: Event) => {
    if (event.type === 'pointerdown') seconds++
    Object.defineProperty(event, 'timeStamp', { value: event.timeStamp + seconds * 1000 })
  }
  for (const type of ['pointerdown', 'touchstart', 'mouseup', 'touchend', 'click']) {
    window.addEventListener(type, tell, true)
  }
}

/** Has a profile's pages find what tells Safari from other browsers, and an iPhone from a Mac. */
export const asInSafari = (context: BrowserContext, on: 'iPhone' | 'Home Screen' | 'Mac') =>
  context.addInitScript((on) => {
    Object.defineProperty(navigator, 'standalone', { value: on === 'Home Screen' })
    if (on !== 'Mac') Object.defineProperty(window, 'ontouchstart', { value: null })
  }, on)

/** Makes a page's browser one without a private file system, as some are, most in private windows. */
export const withoutPrivateFiles = (page: Page) =>
  page.addInitScript(() => Reflect.deleteProperty(StorageManager.prototype, 'getDirectory'))

/** Here all tabs count as seen, unless a test puts one `outOfSight`. */
export const letTabsHide = (context: BrowserContext) =>
  context.addInitScript(() =>
    Object.defineProperty(document, 'visibilityState', {
      get: () => (sessionStorage.getItem('out-of-sight') ? 'hidden' : 'visible'),
    }),
  )

export const outOfSight = (page: Page, hidden = true) =>
  page.evaluate(
    (mark) => {
      sessionStorage.setItem('out-of-sight', mark)
      document.dispatchEvent(new Event('visibilitychange'))
    },
    hidden ? '1' : '',
  )

/** Keeps the app's database from answering, until the returned release. */
export async function holdDatabase(page: Page): Promise<() => Promise<void>> {
  // The sync SDK takes this lock around every use of the file.
  const lock = await page.evaluateHandle(
    () =>
      new Promise<{ release: () => void }>((held) => {
        navigator.locks.request(
          'db-lock-kavro.db',
          () => new Promise<void>((release) => held({ release })),
        )
      }),
  )
  return () => lock.evaluate(({ release }) => release())
}

/** Keeps the service's answers to one call back, until the returned release. */
export async function holdAnswers(context: BrowserContext, address: string): Promise<() => void> {
  let release = () => {}
  const released = new Promise<void>((resolve) => {
    release = resolve
  })
  await context.route(address, async (route) => {
    await released
    await route.continue()
  })
  return () => release()
}

/** Whether an element stands inside the window with nothing over its middle; for `evaluate`. */
export function isInSight(element: Element): boolean {
  const { top, bottom, left, width, height } = element.getBoundingClientRect()
  const middle = document.elementFromPoint(left + width / 2, top + height / 2)
  return top >= 0 && bottom <= window.innerHeight && element.contains(middle)
}

/** An element of the screen in front: those behind it stay in the page. */
export const shown = (page: Page, testId: string) =>
  page.getByTestId(testId).filter({ visible: true })
