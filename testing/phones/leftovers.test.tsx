import { beforeEach, expect, jest, test } from '@jest/globals'
import { Directory, File, Paths } from 'expo-file-system'
import { deleteItemAsync } from 'expo-secure-store'
import { Platform } from 'react-native'
import { forgetFormerInstallation } from '@/platform/formerInstallation'
import { forgetInstallationId } from '@/services/telemetry/crashSink'
import { secureItems } from './secureItems'

// What phones would keep though it should be gone.

jest.mock('expo-secure-store', () => {
  const store = jest.requireActual<typeof import('./secureItems')>('./secureItems')
  return { ...store, deleteItemAsync: jest.fn(store.deleteItemAsync) }
})

const forgets = Platform.OS === 'ios'
const TOKEN = 'kavro.auth.access'
const library = new Directory(Paths.document.parentDirectory, 'Library')
const database = new File(library, 'kavro.db')

beforeEach(() => {
  for (const { uri } of [Paths.document, Paths.cache, library]) {
    const folder = new Directory(uri)
    if (folder.exists) folder.delete()
    folder.create({ intermediates: true })
  }
  secureItems.set(TOKEN, 'of the former owner')
})

test('nobody is signed in by an app that was deleted and installed again', async () => {
  const { secureStore }: typeof import('@/platform/secureStore') = require('@/platform/secureStore')
  expect(await secureStore.get(TOKEN)).toBe(forgets ? null : 'of the former owner')

  await secureStore.set(TOKEN, 'of the new owner')
  await forgetFormerInstallation()
  expect(await secureStore.get(TOKEN)).toBe('of the new owner')
})

test('what was noted about the former owner goes as well', async () => {
  const { ownerNotes }: typeof import('@/platform/ownerNotes') = require('@/platform/ownerNotes')
  secureItems.clear()
  await ownerNotes.set('kavro.agreement.fresh.ann', '["home"]')
  const settled = new File(Paths.document, 'installed')
  if (settled.exists) settled.delete()
  await forgetFormerInstallation()
  expect(secureItems.size).toBe(forgets ? 0 : 2)
})

test('a clearing that was cut short is made up for', async () => {
  jest.mocked(deleteItemAsync).mockRejectedValueOnce(new Error('the app has ended'))
  await forgetFormerInstallation().catch(() => {})
  secureItems.set(TOKEN, 'of the former owner')
  database.create()
  await forgetFormerInstallation()
  expect(secureItems.has(TOKEN)).toBe(!forgets)
})

test('an app that was updated stays signed in', async () => {
  database.create()
  await forgetFormerInstallation()
  database.delete()
  await forgetFormerInstallation()
  expect(secureItems.has(TOKEN)).toBe(true)
})

test('without consent to crash reports no id of theirs stays', async () => {
  const ids = [Paths.document, Paths.cache].map((folder) => new File(folder, 'INSTALLATION'))
  const unsent = ['sentry', 'io.sentry'].map((name) => new Directory(Paths.cache, name))
  const others = [new File(Paths.document, 'installed'), new File(Paths.cache, 'picture')]
  for (const place of [...ids, ...unsent, ...others]) place.create()
  await forgetInstallationId()
  const kept = [...ids, ...unsent, ...others].filter(({ exists }) => exists)
  expect(kept.map(({ name }) => name)).toEqual(['installed', 'picture'])
})
