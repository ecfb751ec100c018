import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { importWithApp } from '../appModule'
import type { DeviceOptions } from '../data/deviceFile'

/** A file of the site: its page has the site's storage, and doesn't start the app. */
export const WITHOUT_APP = '/metadata.json'

/** The browser hangs up on its driver when a single answer is larger than 100 MB. */
const PART_BYTES = 32_000_000

/** Gives a fresh profile the database of a device in use, before the app opens it. */
export async function storeDatabase(page: Page, file: string): Promise<void> {
  const bytes = await readFile(file)
  await page.route('**/stored.db?*', (route) => {
    const start = Number(new URL(route.request().url()).search.slice(1))
    return route.fulfill({ body: bytes.subarray(start, start + PART_BYTES) })
  })
  await page.evaluate(
    async ([size, part]) => {
      const folder = await navigator.storage.getDirectory()
      const stored = await folder.getFileHandle('kavro.db', { create: true })
      const writer = await stored.createWritable()
      for (let start = 0; start < size; start += part) {
        const answer = await fetch(`/stored.db?${start}`)
        await writer.write(await answer.arrayBuffer())
      }
      await writer.close()
    },
    [bytes.length, PART_BYTES] as const,
  )
}

let deviceFile: Promise<typeof import('../data/deviceFile')> | undefined

/** The same with data that a test asks for. */
export async function storeDevice(page: Page, options: DeviceOptions): Promise<void> {
  deviceFile ??= importWithApp('./testing/data/deviceFile.ts')
  const { writeDeviceFile } = await deviceFile
  const folder = await mkdtemp(join(tmpdir(), 'kavro-device-'))
  const file = join(folder, 'device.db')
  await writeDeviceFile(file, options)
  await storeDatabase(page, file)
  await rm(folder, { recursive: true })
}
