import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ElementHandle, Page } from 'playwright-core'
import { serveBuild } from '../../testing/browser/serve'
import { storeDatabase } from '../../testing/browser/storedData'
import { writeDeviceFile } from '../../testing/data/deviceFile'
import { type Figure, measureAgainst } from './figure'
import { pressAndWait } from './pressing'
import { newProfile } from './profile'

const FEW = 100
const MANY = 100_000
const ROUNDS = 9

/** From pressing "Check" to the verdict on the screen, in a browser with years of expenses. */
export async function verdictFigures(): Promise<Figure[]> {
  const site = await serveBuild('dist/web')
  const folder = mkdtempSync(join(tmpdir(), 'kavro-bench-'))
  const few = await openBudget(folder, site.url, FEW)
  const many = await openBudget(folder, site.url, MANY)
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

async function openBudget(folder: string, url: string, expenses: number): Promise<Page> {
  const file = join(folder, `${expenses}.db`)
  await writeDeviceFile(file, { totalLimit: 1_000_000, expenses })
  const page = await newProfile(url)
  await storeDatabase(page, file)
  await page.goto('/budget')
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
    run: () => pressAndWait(check, { testId: 'can-i-spend-verdict' }),
  }
}
