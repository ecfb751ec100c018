import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect } from 'vitest'
import { buildGallery } from '../gallery/build'
import { test } from './app'
import { serveBuild } from './serve'

// Sheets, questions and form widgets on the gallery's page, worked as a user does.

const OUT = fileURLToPath(new URL('../../dist/gallery-forms', import.meta.url))

let site: Awaited<ReturnType<typeof serveBuild>>

beforeAll(async () => {
  site = await serveBuild(await buildGallery(OUT))
})
afterAll(() => site?.close())

const at = (section: string) => ({
  baseURL: site.url,
  path: `/?section=${encodeURIComponent(section)}`,
})

const focused = (page: Page) =>
  page.evaluate(() => document.activeElement?.getAttribute('data-testid'))

test('a sheet closes beside the panel and by Escape, not by a tap on the panel', async ({
  openApp,
}) => {
  const { page } = await openApp(at('sheet and question'))
  const sheet = page.getByTestId('sheet')
  const open = page.getByTestId('open-short')

  await open.click()
  await expect.poll(() => focused(page)).toBe('sheet-close')
  await page.getByTestId('sheet-title').click()
  expect(await sheet.count()).toBe(1)
  await page.getByTestId('sheet-backdrop').click({ position: { x: 20, y: 20 } })
  await expect.poll(() => sheet.count()).toBe(0)
  await expect.poll(() => focused(page)).toBe('open-short')

  await open.click()
  await expect.poll(() => focused(page)).toBe('sheet-close')
  await page.keyboard.press('Escape')
  await expect.poll(() => sheet.count()).toBe(0)
})

test('a sheet slides in, and what dims the page stands still', async ({ openApp }) => {
  const { page } = await openApp({ ...at('sheet and question'), reducedMotion: 'no-preference' })
  await page.getByTestId('open-short').waitFor()
  const places = await page.evaluate(async () => {
    const find = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)
    const topOf = (id: string) => find(id)?.getBoundingClientRect().top ?? Number.NaN
    find('open-short')?.click()
    const frames: { scrim: number; panel: number }[] = []
    while (frames.length < 30) {
      await new Promise(requestAnimationFrame)
      if (find('sheet')) frames.push({ scrim: topOf('sheet-backdrop'), panel: topOf('sheet') })
    }
    return frames
  })
  expect(new Set(places.map(({ scrim }) => scrim))).toEqual(new Set([0]))
  expect(places[0]?.panel).toBeGreaterThan(places.at(-1)?.panel ?? 0)
})

test('the buttons of a sheet stay in sight below a body of any length', async ({ openApp }) => {
  const { page } = await openApp(at('sheet and question'))
  await page.getByTestId('open-long').click()
  const save = page.getByRole('button', { name: 'Save' })
  const hidden = () =>
    save.evaluate((button) => button.getBoundingClientRect().bottom - window.innerHeight)
  await expect.poll(hidden).toBeLessThan(0)
})

test('every way out of a question is its cancel button, which reads the question', async ({
  openApp,
}) => {
  const { page } = await openApp(at('sheet and question'))
  const ask = async () => {
    await page.getByTestId('ask').click()
    await expect.poll(() => focused(page)).toBe('discard-button-0')
  }
  await ask()
  await page
    .getByRole('button', { name: "Stay. Discard changes? What you entered won't be saved." })
    .click()
  await ask()
  await page.getByTestId('discard-close').click()
  await ask()
  await page.getByTestId('discard-scrim').click({ position: { x: 20, y: 20 } })
  await ask()
  await page.keyboard.press('Escape')
  await expect.poll(() => page.getByTestId('answers').innerText()).toBe('stay, stay, stay, stay')
})

test('an answer can ask the next question, which may be closed without an answer', async ({
  openApp,
}) => {
  const { page } = await openApp(at('sheet and question'))
  await page.getByTestId('ask').click()
  await page.getByTestId('discard-button-1').click()
  await page.getByTestId('again-close').click()
  await expect.poll(() => page.getByTestId('again').count()).toBe(0)
  expect(await page.getByTestId('answers').innerText()).toBe('')
})

test('every answer can be reached also where the question is taller than the screen', async ({
  openApp,
}) => {
  const { path, ...site } = at('sheet and question')
  const viewport = { width: 390, height: 460 }
  const { page } = await openApp({ ...site, path: `${path}&font=3`, viewport })
  await page.getByTestId('ask').click()
  await page.getByTestId('discard-button-1').click()
  await page.getByTestId('again').waitFor()
})

test('a date is typed the way it is read; what is no date keeps the old one', async ({
  openApp,
}) => {
  const { page } = await openApp(at('form rows'))
  const date = page.getByRole('button', { name: /^Date, / })
  const input = page.getByRole('textbox', { name: 'Date, format DD/MM/YYYY' })

  await date.click()
  await input.fill('31/02/2026')
  await input.press('Enter')
  await page.getByText('"31/02/2026" is not a date in DD/MM/YYYY format').waitFor()
  await expect.poll(() => input.inputValue()).toBe('17/12/2026')

  await input.fill('5.1.2027')
  await input.press('Enter')
  await expect.poll(() => date.innerText()).toBe('05/01/2027 (Tue)')
  await expect.poll(() => focused(page)).toBe('tx-date')

  await date.press('Enter')
  await input.fill('1.1.2020')
  await page.keyboard.press('Escape')
  await expect.poll(() => input.count()).toBe(0)
  expect(await date.innerText()).toBe('05/01/2027 (Tue)')

  const time = page.getByRole('button', { name: /^Time, / })
  await time.click()
  await page.keyboard.type('930')
  await page.getByTestId('amount').click()
  await expect.poll(() => time.innerText()).toBe('09:30')
})

test('the currency strip stays where it is under the finger', async ({ openApp }) => {
  const { page } = await openApp(at('currency strip'))
  const left = async (code: string) => (await page.getByTestId(`tx-cur-${code}`).boundingBox())?.x
  const before = await left('GBP')
  await page.getByTestId('tx-cur-RSD').click()
  await page.getByTestId('tx-cur-EUR').click()
  const chosen = () => page.getByTestId('tx-cur-EUR').getAttribute('aria-checked')
  await expect.poll(chosen).toBe('true')
  expect(await left('GBP')).toBe(before)
})

test('the keyboard works switches, radio rows and categories', async ({ openApp }) => {
  const { page } = await openApp({ baseURL: site.url })
  const checked = (role: 'switch' | 'radio', name: string) =>
    page.getByRole(role, { name, checked: true })

  await page.getByRole('switch', { name: 'Weekly summary' }).press('Space')
  await checked('switch', 'Weekly summary').waitFor()
  await page.getByTestId('radio-card').press('Space')
  await checked('radio', 'Everyday card').waitFor()
  await page.getByRole('radio', { name: 'Pets' }).press('Space')
  await checked('radio', 'Pets').waitFor()
  expect(await checked('radio', 'Public transport').count()).toBe(0)
})

test('a rate of zero is refused until something else is typed', async ({ openApp }) => {
  const { page } = await openApp(at('own rate'))
  const input = page.getByRole('textbox', { name: '1 EUR in RSD' })
  await input.pressSequentially('x0,0.0')
  await expect.poll(() => input.inputValue()).toBe('0,00')
  await page.getByTestId('fx-custom-rate-save').click()
  await page.getByText('Enter a valid rate').waitFor()
  await input.pressSequentially('1')
  await expect.poll(() => page.getByText('Enter a valid rate').count()).toBe(0)
})
