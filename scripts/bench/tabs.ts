import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { serveBuild } from '../../testing/browser/serve'
import { storeDatabase, WITHOUT_APP } from '../../testing/browser/storedData'
import { buildBrowserPage } from '../../testing/data/buildBrowserPage'
import { writeDeviceFile } from '../../testing/data/deviceFile'
import { type Figure, measureAgainst } from './figure'
import { newProfile } from './profile'

const EXPENSES = 20_000
const PER_DAY = 5

/** How soon all tabs show a saved expense after ten years of them, and how long the page freezes. */
export async function tabFigures(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'kavro-bench-'))
  const file = join(folder, 'device.db')
  await writeDeviceFile(file, { totalLimit: 1_000_000, expenses: EXPENSES, perDay: PER_DAY })
  await buildBrowserPage(folder, 'scripts/bench/tabsPage.ts')
  writeFileSync(join(folder, WITHOUT_APP), '{}')
  const site = await serveBuild(folder)
  const page = await newProfile(site.url)
  await storeDatabase(page, file)
  await page.goto('/')
  await page.evaluate('openTabs()')

  const figures = await measureAgainst(
    { name: 'one SELECT *', run: () => page.evaluate('readPlain()') },
    [
      { name: 'all tabs renewed', limit: 0.8, run: () => page.evaluate('addExpense()') },
      {
        name: 'longest block meanwhile',
        limit: 0.2,
        run: () => {},
        resultMs: () => page.evaluate<number>('longestBlockMs()'),
      },
    ],
  )
  await page.context().close()
  site.close()
  rmSync(folder, { recursive: true })
  return figures
}
