import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect } from 'vitest'
import { buildBrowserPage } from '../data/buildBrowserPage'
import { test, withoutPrivateFiles } from './app'
import { serveBuild } from './serve'

let folder: string
let site: Awaited<ReturnType<typeof serveBuild>>

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavro-page-'))
  await buildBrowserPage(folder)
  site = await serveBuild(folder)
})
afterAll(async () => {
  site?.close()
  await rm(folder, { recursive: true, force: true })
})

test.for([{ place: 'a file' }, { place: 'IndexedDB' }])(
  'a wipe of $place leaves nothing of the former owner, and a database that works',
  async ({ place }, { openApp }) => {
    const { page } = await openApp({ baseURL: site.url })
    if (place === 'IndexedDB') {
      await withoutPrivateFiles(page)
      await page.reload()
    }
    expect(await page.evaluate('addOwner("ann")')).toEqual(['ann'])
    await page.reload()
    expect(await page.evaluate('owners()')).toEqual(['ann'])

    await page.evaluate('wipe()')
    expect(await page.evaluate('owners()')).toEqual([])
    expect(await page.evaluate('addOwner("ben")')).toEqual(['ben'])
    await page.reload()
    expect(await page.evaluate('owners()')).toEqual(['ben'])
  },
)

test('a wipe waits for a second tab to let go of the database, but not for ever', async ({
  openApp,
}) => {
  const { page, context } = await openApp({ baseURL: site.url })
  await page.evaluate('addOwner("ann")')
  const second = await context.newPage()
  await second.goto(site.url)
  expect(await second.evaluate('owners()')).toEqual(['ann'])

  await expect(page.evaluate('wipe()')).rejects.toThrow('DbLockTimeoutError')
  expect(await second.evaluate('owners()')).toEqual(['ann'])
  await second.close()
  expect(await page.evaluate('owners()')).toEqual([])
})
