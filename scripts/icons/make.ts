import { writeFileSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { darkHero, lightHero } from '../../src/ui/theme/tokens'
import { findChromium } from '../../testing/browser/chromium'

// npx tsx scripts/icons/make.ts
// Draws the app's icon, a K of a stem and two leaves, in every form that browsers and phones ask for.

const STEM = lightHero.color
const LEAF = darkHero.brand
const SOIL = lightHero.background
const WHITE = '#ffffff'

/** The mark on a field of 100 by 100, in the circle that no launcher cuts into. */
const mark = (stem: string, leaf: string) => `
  <rect x="28" y="27" width="13" height="46" rx="6.5" fill="${stem}"/>
  <path d="M45 48 V42 A15 15 0 0 1 60 27 H72 V33 A15 15 0 0 1 57 48 Z" fill="${leaf}"/>
  <path d="M45 52 H57 A15 15 0 0 1 72 67 V73 H60 A15 15 0 0 1 45 58 Z" fill="${leaf}"/>`

type Drawing = {
  /** Enlarges the mark. */
  scale?: number
  /** Rounds the ground; null leaves it out. */
  corner?: number | null
  white?: boolean
}

function draw({ scale = 1, corner = 0, white = false }: Drawing): string {
  const ground =
    corner === null ? '' : `<rect width="100" height="100" rx="${corner}" fill="${SOIL}"/>`
  const place = `translate(50 50) scale(${scale}) translate(-50 -50)`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100"><title>Kavro</title>${ground}<g transform="${place}">${white ? mark(WHITE, WHITE) : mark(STEM, LEAF)}
</g></svg>
`
}

const rounded = draw({ scale: 1.25, corner: 22 })
const full = draw({ scale: 1.25 })

const PICTURES = [
  // The browser's own: on a tab, installed, and cut to whatever shape the launcher likes.
  { file: 'public/icons/icon-192.png', size: 192, svg: rounded },
  { file: 'public/icons/icon-512.png', size: 512, svg: rounded },
  { file: 'public/icons/maskable-512.png', size: 512, svg: draw({}) },
  { file: 'public/icons/apple-touch-icon.png', size: 180, svg: full },
  // The phones': app.json names them.
  { file: 'assets/icon.png', size: 1024, svg: full },
  { file: 'assets/mark.png', size: 1024, svg: draw({ scale: 0.9, corner: null }) },
  // Android's status bar takes the shape alone.
  {
    file: 'assets/notification.png',
    size: 96,
    svg: draw({ scale: 1.8, corner: null, white: true }),
  },
]

async function make() {
  writeFileSync('public/icons/icon.svg', rounded)
  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage()
  for (const { file, size, svg } of PICTURES) {
    await page.setViewportSize({ width: size, height: size })
    await page.setContent(`<style>body{margin:0}svg{display:block}</style>${svg}`)
    await page.screenshot({ path: file, omitBackground: true })
  }
  await browser.close()
}

make()
