import type { Page } from 'playwright-core'
import { describe, expect } from 'vitest'
import { type AppOptions, isInSight, shown, test } from './app'
import { WITHOUT_APP } from './storedData'

// What a phone's keyboard leaves of the window belongs to the field in use.

const WIDTH = 390
const HEIGHT = 844
const ROOM = 508

const PHONE = {
  viewport: { width: WIDTH, height: HEIGHT },
  hasTouch: true,
  isMobile: true,
  path: WITHOUT_APP,
  device: { expenses: 60, perDay: 3 },
} satisfies AppOptions

/** Lets a test say how much of the page can be seen, and at which scale. */
function takeOverVisiblePart() {
  const part = Object.assign(new EventTarget(), { height: window.innerHeight, scale: 1 })
  Object.defineProperty(window, 'visualViewport', { value: part })
}

const seePart = (page: Page, part: { height: number; scale?: number }) =>
  page.evaluate((change) => {
    Object.assign(window.visualViewport ?? {}, change)
    window.visualViewport?.dispatchEvent(new Event('resize'))
  }, part)

/** Safari brings the field into sight by itself, and the upper end of the page out of it. */
const moveUp = (page: Page) =>
  page.evaluate(() => {
    const below = document.createElement('div')
    below.style.height = '300px'
    document.documentElement.append(below)
    window.scrollTo(0, 300)
    window.visualViewport?.dispatchEvent(new Event('scroll'))
  })

const KEYBOARDS = [
  {
    way: 'makes the window lower',
    prepare: () => {},
    open: (page: Page) => page.setViewportSize({ width: WIDTH, height: ROOM }),
    close: (page: Page) => page.setViewportSize(PHONE.viewport),
  },
  {
    way: 'covers the page',
    prepare: takeOverVisiblePart,
    open: async (page: Page) => {
      await seePart(page, { height: ROOM })
      await moveUp(page)
    },
    close: (page: Page) => seePart(page, { height: HEIGHT }),
  },
]

/** Waits until elements stand above the keyboard in their whole width, with nothing over them. */
async function expectInSight(page: Page, ...testIds: string[]): Promise<void> {
  for (const id of testIds) {
    const isInSight = (element: Element, room: number) => {
      const { top, bottom, left, right } = element.getBoundingClientRect()
      const isFree = (x: number) =>
        element.contains(document.elementFromPoint(x, (top + bottom) / 2))
      return top >= 0 && bottom <= room && isFree(left + 20) && isFree(right - 20)
    }
    await expect
      .poll(() => shown(page, id).evaluate(isInSight, ROOM), { message: `${id} in sight` })
      .toBe(true)
  }
}

describe.each(KEYBOARDS)('a keyboard that $way', ({ prepare, open, close }) => {
  test('leaves the field in use in sight, and the name of its sheet', {
    timeout: 120_000,
  }, async ({ openApp }) => {
    const { page, context } = await openApp(PHONE)
    await context.addInitScript(prepare)
    const use = async (field: string, ...alsoInSight: string[]) => {
      await shown(page, field).tap()
      await open(page)
      await expectInSight(page, field, ...alsoInSight)
      await close(page)
    }

    await page.goto('/budget')
    await page.getByRole('button', { name: 'Can I spend?' }).tap()
    await use('can-i-spend-amount', 'can-i-spend-title')

    await page.goto('/account/new')
    await use('account-balance', 'overlay-header-close')

    await page.goto('/transaction/new')
    await shown(page, 'tx-note').tap()
    await use('tx-note-input', 'bottom-panel-title')
  })

  test('leaves its room to what a search finds', async ({ openApp }) => {
    const { page, context } = await openApp(PHONE)
    await context.addInitScript(prepare)
    await page.goto('/transactions')
    await shown(page, 'tx-search').tap()
    await open(page)
    await shown(page, 'tx-search').fill('cafe')
    await expectInSight(page, 'tx-search', 'tx-found')
    await page.getByTestId('nav-bar').waitFor({ state: 'hidden' })
    await close(page)
    await page.getByTestId('nav-bar').waitFor()
  })
})

test('who enlarges a part of the page sees it where it was', async ({ openApp }) => {
  const { page, context } = await openApp(PHONE)
  await context.addInitScript(takeOverVisiblePart)
  await page.goto('/account/new')
  await shown(page, 'account-name').tap()
  const bottom = () => page.locator('body').evaluate((body) => body.getBoundingClientRect().bottom)
  await seePart(page, { height: ROOM })
  await expect.poll(bottom).toBe(ROOM)
  await seePart(page, { height: HEIGHT / 2, scale: 2 })
  await expect.poll(bottom).toBe(HEIGHT)
})

/** Searches, and scrolls down in what it finds. */
async function searchAndScroll(page: Page): Promise<void> {
  await shown(page, 'tx-search').fill('cafe')
  await scrollDown(page)
}

const scrollDown = (page: Page) =>
  page
    .getByTestId(/^tx-amount-/)
    .nth(12)
    .evaluate((row) => row.scrollIntoView())

/** Whether the list still stands where it was scrolled to, once the page has seen a change. */
async function staysScrolled(page: Page): Promise<boolean> {
  await page.waitForTimeout(300)
  return !(await shown(page, 'tx-search').evaluate(isInSight))
}

const DESKTOP = {
  ...PHONE,
  viewport: { width: 1440, height: 700 },
  hasTouch: false,
  isMobile: false,
}

test.for([
  ['a phone', PHONE],
  ['a computer', DESKTOP],
] as const)(
  'a search lets go of the list that is scrolled, on %s',
  async ([, device], { openApp }) => {
    const { page } = await openApp({ ...device, path: '/transactions' })
    const { width, height } = device.viewport
    await searchAndScroll(page)
    // The browser's bar to find something, which on phones brings a keyboard of its own.
    await page.setViewportSize({ width, height: height - 60 })
    expect(await staysScrolled(page)).toBe(true)
    await page.evaluate(() => {
      document.hasFocus = () => false
    })
    await page.setViewportSize({ width, height: height - 300 })
    expect(await staysScrolled(page)).toBe(true)
    await page.evaluate(() => Reflect.deleteProperty(document, 'hasFocus'))
    await page.setViewportSize({ width, height })
    // A browser that shows all in a larger size has room for less.
    await page.setViewportSize({ width: width - 60, height: height - 130 })
    expect(await staysScrolled(page)).toBe(true)
  },
)

test('who enlarges what a search has found sees it where it was', async ({ openApp }) => {
  const { page, context } = await openApp(PHONE)
  await context.addInitScript(takeOverVisiblePart)
  await page.goto('/transactions')
  await shown(page, 'tx-search').tap()
  await seePart(page, { height: ROOM })
  await page.getByTestId('nav-bar').waitFor({ state: 'hidden' })
  await scrollDown(page)
  // While two fingers move, its height is never quite the same.
  await seePart(page, { height: ROOM / 2 + 0.01, scale: 2 })
  await staysScrolled(page)
  await seePart(page, { height: ROOM / 2, scale: 2 })
  expect(await staysScrolled(page)).toBe(true)
})

test('a phone that is turned while somebody types keeps the field in sight', async ({
  openApp,
}) => {
  const { page } = await openApp({ ...PHONE, path: '/transactions' })
  await shown(page, 'tx-search').tap()
  await page.setViewportSize({ width: WIDTH, height: ROOM })
  await page.getByTestId('nav-bar').waitFor({ state: 'hidden' })
  await page.setViewportSize({ width: HEIGHT, height: 150 })
  await expectInSight(page, 'tx-search')
  await page.setViewportSize({ width: HEIGHT, height: WIDTH })
  await page.getByTestId('nav-bar').waitFor()
})

test('a phone’s own bar takes no room while the keyboard covers it', async ({ openApp }) => {
  const { page, context } = await openApp(PHONE)
  const phone = await context.newCDPSession(page)
  await phone.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 34 } })
  await page.goto('/budget')
  await page.getByRole('button', { name: 'Can I spend?' }).tap()
  const sheet = page.getByTestId('can-i-spend')
  const below = () => sheet.evaluate((element) => getComputedStyle(element).paddingBottom)
  await expect.poll(below).toBe('34px')
  await page.setViewportSize({ width: WIDTH, height: ROOM })
  await expect.poll(below).toBe('0px')
  await page.setViewportSize(PHONE.viewport)
  await expect.poll(below).toBe('34px')
})
