import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { serveBuild } from '../../testing/browser/serve'
import { storeDatabase, WITHOUT_APP } from '../../testing/browser/storedData'
import { buildBrowserPage } from '../../testing/data/buildBrowserPage'
import { writeDeviceFile } from '../../testing/data/deviceFile'
import { type Figure, measureAgainst } from './figure'
import { newProfile } from './profile'

const ROUNDS = 9
const FIRST_VISIT = 1.8
const RELOAD = 1.5
const SENT_KB = 1150

/** A page, and the test id of what shows that it can be used. */
type Site = { url: string; usable: string }

/** From opening Kavro to the first frame in which an expense can be added: its time, and its bytes. */
export async function openingFigures(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'kavro-bench-'))
  await buildBrowserPage(folder, 'scripts/bench/barePage.ts')
  writeFileSync(join(folder, WITHOUT_APP), '{}')
  const app = await serveBuild('dist/web')
  const bare = await serveBuild(folder)
  const kavro = { url: app.url, usable: 'topbar-add-transaction' }
  const yardstick = { url: bare.url, usable: 'bare' }

  const file = join(folder, 'device.db')
  await writeDeviceFile(file, { expenses: 10_000 })
  const stored = await openStored(kavro, file)
  const bareStored = await openStored(yardstick, file)
  const figures = [
    await sentFigure(kavro, app.sentBytes),
    ...(await measureAgainst(
      { name: 'a bare page', ...firstVisit(yardstick) },
      [{ name: 'first visit', limit: FIRST_VISIT, ...firstVisit(kavro) }],
      ROUNDS,
    )),
    ...(await measureAgainst(
      { name: 'a bare page', run: () => reload(bareStored, yardstick) },
      [
        {
          name: 'reload with 10,000 transactions',
          limit: RELOAD,
          run: () => reload(stored, kavro),
        },
      ],
      ROUNDS,
    )),
  ]

  await stored.context().close()
  await bareStored.context().close()
  app.close()
  bare.close()
  rmSync(folder, { recursive: true })
  return figures
}

function firstVisit(site: Site) {
  let page: Page | null = null
  return {
    async prepare() {
      page = await newProfile(site.url)
      // A browser that has just started is busy with itself.
      await page.waitForTimeout(2000)
    },
    run: () => page && open(page, site),
    finish: () => page?.context().close(),
  }
}

/** An open page that works with a stored database. */
async function openStored(site: Site, file: string): Promise<Page> {
  const page = await newProfile(site.url)
  await storeDatabase(page, file)
  await open(page, site)
  return page
}

async function open(page: Page, { usable }: Site): Promise<void> {
  await page.goto('/', { waitUntil: 'commit' })
  await page.evaluate(drawn, usable)
}

async function reload(page: Page, { usable }: Site): Promise<void> {
  await page.reload({ waitUntil: 'commit' })
  await page.evaluate(drawn, usable)
}

/** All that travels for the first frame, its fonts included; what is kept for offline use is not. */
async function sentFigure(site: Site, sentBytes: () => number): Promise<Figure> {
  const page = await newProfile(site.url, { serviceWorkers: 'block' })
  const before = sentBytes()
  await open(page, site)
  await page.evaluate(async () => void (await document.fonts.ready))
  await page.context().close()
  const kb = (sentBytes() - before) / 1000
  return {
    name: 'sent for the first frame',
    ratio: kb / SENT_KB,
    limit: 1,
    times: `sent for the first frame ${kb.toFixed(0)} kB, goal ${SENT_KB} kB`,
  }
}

/** Runs in the page: resolves once the element is on the screen. */
const drawn = (testId: string) =>
  new Promise<void>((resolve) => {
    const look = () => {
      if (!document.querySelector(`[data-testid="${testId}"]`)) return
      watch.disconnect()
      // The timer that a frame sets runs once that frame is drawn.
      requestAnimationFrame(() => setTimeout(resolve))
    }
    const watch = new MutationObserver(look)
    watch.observe(document, { childList: true, subtree: true })
    look()
  })
