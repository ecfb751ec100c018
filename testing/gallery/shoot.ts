import { mkdir } from 'node:fs/promises'
import { chromium } from 'playwright-core'
import { findChromium } from '../browser/chromium'
import { serveBuild } from '../browser/serve'
import { buildGallery } from './build'

// npx tsx testing/gallery/shoot.ts FOLDER [QUERY…]
// Photographs the gallery at phone and desktop width, in both schemes unless a query names one.

async function shoot() {
  const [folder = 'dist/shots', ...queries] = process.argv.slice(2)

  const site = await serveBuild(await buildGallery())
  const browser = await chromium.launch({ executablePath: findChromium() })
  await mkdir(folder, { recursive: true })

  for (const query of queries.length > 0 ? queries : ['theme=light', 'theme=dark']) {
    for (const width of [390, 1440]) {
      const page = await browser.newPage({ viewport: { width, height: 900 }, deviceScaleFactor: 2 })
      page.on('console', (line) => {
        if (line.type() === 'error') console.log(`${query} ${width}: ${line.text()}`)
      })
      page.on('pageerror', (fault) => console.log(`${query} ${width}: ${fault.stack}`))
      await page.goto(`${site.url}/?${query}`)
      await page.getByRole('main').waitFor()
      await page.evaluate(() => document.fonts.ready)
      const height = await page.getByRole('main').evaluate((main) => main.scrollHeight)
      await page.setViewportSize({ width, height: Math.max(height, 400) })
      await page.waitForTimeout(400)
      await page.screenshot({ path: `${folder}/${query.replaceAll(/[=&]/g, '-')}-${width}.png` })
      await page.close()
    }
  }

  await browser.close()
  site.close()
}

shoot()
