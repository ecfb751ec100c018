import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type ElementHandle, type Page } from 'playwright-core'
import { findChromium } from '../../testing/browser/chromium'
import { serveBuild } from '../../testing/browser/serve'
import { storeDatabase, WITHOUT_APP } from '../../testing/browser/storedData'
import { writeDeviceFile } from '../../testing/data/deviceFile'
import { type Figure, measureAgainst } from './figure'

const FEW = 100
const MANY = 100_000
const ROUNDS = 9

/** From pressing "Check" to the verdict on the screen, in a browser with years of expenses. */
export async function verdictFigures(): Promise<Figure[]> {
  const site = await serveBuild('dist/web')
  const folder = mkdtempSync(join(tmpdir(), 'kavro-bench-'))
  const few = await openBudget(join(folder, 'few'), site.url, FEW)
  const many = await openBudget(join(folder, 'many'), site.url, MANY)
  const figures = await measureAgainst(
    { name: `verdict with ${FEW} transactions`, ...question(few) },
    [{ name: `verdict with ${MANY} transactions`, limit: 3, ...question(many) }],
    ROUNDS,
  )
  await few.context().close()
  await many.context().close()
  site.close()
  rmSync(folder, { recursive: true })
  return figures
}

async function openBudget(profile: string, baseURL: string, expenses: number): Promise<Page> {
  const file = `${profile}.db`
  await writeDeviceFile(file, { totalLimit: 1_000_000, expenses })
  // A profile on the disk, as users have: a private one makes every read of the database slow.
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: findChromium(),
    baseURL,
    locale: 'en-US',
  })
  const page = await context.newPage()
  await page.goto(WITHOUT_APP)
  await storeDatabase(page, file)
  await page.goto('/budget')
  // The first start asks about crash reports.
  await page.getByRole('button', { name: 'Not now' }).click()
  return page
}

/** Asking once: the question is filled in beforehand, then only its answer is waited for. */
function question(page: Page) {
  let check: ElementHandle | null = null
  return {
    async prepare() {
      if (await page.getByTestId('can-i-spend').count()) await page.keyboard.press('Escape')
      await page.getByRole('button', { name: 'Can I spend?' }).click()
      await page.getByTestId('can-i-spend-amount').fill('50')
      await page.getByTestId('can-i-spend').getByRole('radio').first().click()
      check = await page.getByRole('button', { name: 'Check', exact: true }).elementHandle()
    },
    run: () => check?.evaluate(pressAndWait),
  }
}

/** Runs in the page, so that the way between it and this process is not measured. */
const pressAndWait = (button: Node) =>
  new Promise<void>((resolve) => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector('[data-testid="can-i-spend-verdict"]')) return
      watch.disconnect()
      // The timer that a frame sets runs once that frame is drawn.
      requestAnimationFrame(() => setTimeout(resolve))
    })
    watch.observe(document.body, { childList: true, subtree: true })
    button.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  })
