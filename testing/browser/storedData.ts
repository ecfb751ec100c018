import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { importWithApp } from '../appModule'
import type { DeviceOptions } from '../data/deviceFile'

/** A file of the site: its page has the site's storage, and doesn't start the app. */
export const WITHOUT_APP = '/metadata.json'

/** Gives a fresh profile the database of a device in use, before the app opens it. */
export async function storeDatabase(page: Page, file: string): Promise<void> {
  await page.route('**/stored.db', (route) => route.fulfill({ path: file }))
  await page.evaluate(async () => {
    const folder = await navigator.storage.getDirectory()
    const stored = await folder.getFileHandle('kavro.db', { create: true })
    const { body } = await fetch('/stored.db')
    await body?.pipeTo(await stored.createWritable())
  })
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
