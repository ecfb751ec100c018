import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { sql } from 'kysely'
import type { ElementHandle, JSHandle, Page } from 'playwright-core'
import { db } from '@/data/database'
import { serveBuild } from '../../testing/browser/serve'
import { storeDatabase, WITHOUT_APP } from '../../testing/browser/storedData'
import { buildBrowserPage } from '../../testing/data/buildBrowserPage'
import { writeDeviceFile } from '../../testing/data/deviceFile'
import { watchBlocks } from './blocks'
import { type Figure, measureAgainst } from './figure'
import { pressAndWait } from './pressing'
import { newProfile } from './profile'

const EXPENSES = 20_000
const PER_DAY = 5
const ROUNDS = 9

/** How soon an expense can be entered and is seen after ten years of them, and what it holds up. */
export async function activityFigures(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'kavro-bench-'))
  const file = join(folder, 'device.db')
  await writeDeviceFile(file, {
    expenses: EXPENSES,
    perDay: PER_DAY,
    totalLimit: 1_000_000,
    fill: async (data) => {
      await data.add('quickQueries', { amount: 500, currency: 'USD' })
      // What was spent in one category on one day is a single sum.
      await sql`update transactions set category_id = substr(id, -1)`.execute(db)
    },
  })
  await buildBrowserPage(folder, 'scripts/bench/bareMonth.ts')
  writeFileSync(join(folder, WITHOUT_APP), '{}')
  const app = await serveBuild('dist/web')
  const bare = await serveBuild(folder)

  const month = await openStored(bare.url, file)
  await month.evaluate('watchMonth()')
  const page = await openStored(app.url, file)
  const figures = await measureAgainst(
    { name: 'an insert seen by a live query', run: () => month.evaluate('addExpense()') },
    [
      { name: 'first Add to the keypad', limit: 3, ...firstPress(page, ADD, 'numpad-1') },
      { name: 'activity tab to its first rows', limit: 3, ...firstPress(page, TAB, 'tx-amount-') },
      { name: 'Save to the row on the screen', limit: 4, ...saving(page, '/transactions') },
    ],
    ROUNDS,
  )
  figures.push(
    ...(await measureAgainst(
      { name: 'one SELECT *', run: () => month.evaluate('readPlain()') },
      [
        {
          name: 'longest block after Save on home',
          limit: 0.2,
          ...blockOf(page, saving(page, '/')),
        },
      ],
      ROUNDS,
    )),
  )

  await month.context().close()
  await page.context().close()
  app.close()
  bare.close()
  rmSync(folder, { recursive: true })
  return figures
}

const ADD = 'topbar-add-transaction'
const TAB = 'nav-transactions'

async function openStored(url: string, file: string): Promise<Page> {
  const page = await newProfile(url)
  await page.setViewportSize({ width: 390, height: 844 })
  await storeDatabase(page, file)
  await page.goto('/')
  return page
}

/** The first press since the app was opened, when nothing behind it has been drawn before. */
function firstPress(page: Page, pressed: string, testId: string) {
  let button: ElementHandle | null = null
  return {
    async prepare() {
      await page.goto('/')
      button = await page.getByTestId(pressed).elementHandle()
      // Home is still reading its figures.
      await page.waitForTimeout(2000)
    },
    run: () => pressAndWait(button, { testId }),
  }
}

/** The form is filled in beforehand, each time with another amount. */
function saving(page: Page, tab: '/' | '/transactions') {
  let save: ElementHandle | null = null
  let amount = 100
  return {
    async prepare() {
      amount += 1
      await page.goto(tab)
      await page.getByTestId(tab === '/' ? ADD : `${ADD}-list`).click()
      await page.getByTestId('numpad-1').waitFor()
      await page.keyboard.type(`${amount}`)
      await page.keyboard.press('Enter')
      await page.getByTestId('bottom-panel').getByRole('radio').first().click()
      save = await page.getByTestId('tx-save').elementHandle()
      await page.waitForTimeout(2000)
    },
    run: () => pressAndWait(save, { testId: 'tx-amount-', text: `${amount}.00` }),
  }
}

/** Measures the longest time in which a task, or what follows within a second, kept the page busy. */
function blockOf(page: Page, { prepare, run }: ReturnType<typeof saving>) {
  let endWatch: JSHandle<() => number> | null = null
  return {
    async prepare() {
      await prepare()
      endWatch = await page.evaluateHandle(watchBlocks)
    },
    run,
    async resultMs() {
      await page.waitForTimeout(1000)
      return (await endWatch?.evaluate((end) => end())) ?? Number.NaN
    },
  }
}
