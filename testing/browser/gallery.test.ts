import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect } from 'vitest'
import { buildGallery } from '../gallery/build'
import { test } from './app'
import { serveBuild } from './serve'

// The kit's components on their own page: how they are read, reached and worked.

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

let site: Awaited<ReturnType<typeof serveBuild>>

beforeAll(async () => {
  site = await serveBuild(await buildGallery())
})
afterAll(() => site?.close())

type Finding = { id: string; impact: string | null; nodes: { html: string }[] }

/** What axe finds serious or worse, each with the first element it names. */
async function seriousFindings(page: Page): Promise<string[]> {
  await page.evaluate(axe)
  const findings = await page.evaluate<Finding[]>('axe.run().then((result) => result.violations)')
  return findings
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 200)).join(' | ')}`)
}

describe('the gallery', () => {
  test.for(['theme=light', 'theme=dark', 'theme=light&lang=ru&font=1.3'])(
    'axe finds nothing serious with %s',
    async (query, { openApp }) => {
      const { page } = await openApp({ baseURL: site.url, path: `/?${query}` })
      await page.getByTestId('section-auth').waitFor()
      expect(await seriousFindings(page)).toEqual([])
    },
  )

  test('the keyboard alone works segments, chips and the hint, and shows where it is', async ({
    openApp,
  }) => {
    const { page } = await openApp({ baseURL: site.url, path: '/?section=choices' })
    const income = page.getByTestId('kind-income').first()
    await page.getByTestId('kind-expense').first().focus()
    // The segments are one stop of the Tab key.
    await page.keyboard.press('Tab')
    expect(await income.evaluate((tab) => tab === document.activeElement)).toBe(false)
    await page.keyboard.press('Shift+Tab')
    await page.keyboard.press('ArrowRight')
    const outline = () => income.evaluate((tab) => getComputedStyle(tab).outlineWidth)
    await expect.poll(outline).toBe('2px')
    await page.keyboard.press('Space')
    const states = (chip: string) => async () => [
      await income.getAttribute('aria-selected'),
      await page.getByTestId(chip).getAttribute('aria-pressed'),
    ]
    await expect.poll(states('chip-income')).toEqual(['true', 'true'])

    await page.getByTestId('chip-transfer').focus()
    await page.keyboard.press('Enter')
    await expect.poll(states('chip-transfer')).toEqual(['false', 'true'])
  })

  test('a password is hidden until the toggle shows it', async ({ openApp }) => {
    const { page } = await openApp({ baseURL: site.url, path: '/?section=fields' })
    const password = page.getByRole('textbox', { name: 'Password' })
    expect(await page.getByTestId('password').getAttribute('type')).toBe('password')
    await page.getByRole('button', { name: 'Show password' }).click()
    await page.getByRole('button', { name: 'Hide password' }).waitFor()
    expect(await password.getAttribute('type')).not.toBe('password')
  })

  test('an amount takes no keystroke its currency has no room for', async ({ openApp }) => {
    const { page } = await openApp({ baseURL: site.url, path: '/?section=fields' })
    const amount = page.getByTestId('amount')
    await amount.fill('')
    await amount.pressSequentially('12x.345')
    await expect.poll(() => amount.inputValue()).toBe('12.34')
  })

  test('a button runs an action once until its promise settles', async ({ openApp }) => {
    const { page } = await openApp({ baseURL: site.url, path: '/?section=guard' })
    const button = page.getByTestId('slow')
    await button.waitFor()
    await page.clock.install({ time: 0 })
    await page.clock.pauseAt(1000)
    await button.dblclick()
    await expect.poll(() => button.textContent()).toBe('Run 1, done 0')
    await page.clock.runFor(300)
    await expect.poll(() => button.textContent()).toBe('Run 1, done 1')
    await button.click()
    await expect.poll(() => button.textContent()).toBe('Run 2, done 1')
  })

  test('a load that takes longer than 250 ms shows a placeholder, a quicker one none', async ({
    openApp,
  }) => {
    const { page } = await openApp({ baseURL: site.url, path: '/?section=states' })
    await page.clock.install({ time: 0 })
    await page.clock.pauseAt(1000)
    await page.reload()
    const skeleton = page.getByTestId('query-state-skeleton')
    await page.getByText('nothing to open').waitFor()
    await page.clock.runFor(240)
    expect(await skeleton.count()).toBe(0)
    await page.clock.runFor(20)
    await skeleton.waitFor()
  })

  test('amounts carry the sign, colour and second line of their movement', async ({ openApp }) => {
    const { page } = await openApp({ baseURL: site.url, path: '/?section=rows' })
    const read = (name: string) => page.getByTestId(`money-${name}`).innerText()
    expect(await read('Expense')).toBe('−9.50\u00a0USD')
    expect(await read('Income')).toBe('+2,450.00\u00a0USD')
    expect(await read('Transfer')).toBe('⇄\u00a0−500.00\u00a0EUR')
    expect(await read('Nothing')).toBe('0.00\u00a0USD')
    expect(await read('Abroad')).toBe('−12,345.67\u00a0RSD\n114.20\u00a0USD')
  })

  test('a hero amount shrinks to its room and grows back', async ({ openApp }) => {
    const { page } = await openApp({ baseURL: site.url, path: '/?section=hero' })
    const line = page.getByTestId('free').locator('> *')
    const measure = () =>
      line.evaluate((text) => ({
        cut: text.scrollWidth > text.clientWidth,
        height: text.getBoundingClientRect().height,
      }))
    await expect.poll(measure).toEqual({ cut: false, height: 56 })
    await page.setViewportSize({ width: 300, height: 600 })
    const lower = expect.toSatisfy((height: number) => height < 50)
    await expect.poll(measure).toEqual({ cut: false, height: lower })
    await page.setViewportSize({ width: 390, height: 600 })
    await expect.poll(measure).toEqual({ cut: false, height: 56 })
  })
})
