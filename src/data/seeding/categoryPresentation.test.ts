/*
 * Seeds a database in English, then presents its rows to a Russian and an English reader. The
 * index of seed ids has to be loaded before presenting, because presentCategories uses what the
 * store holds at that moment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db } from '../database'
import { loadSeedIndex, missingSeedIndexes, presentCategories } from './categoryPresentation'
import { ensureContributionCategory, seedIfEmpty } from './seed'

let data: TestData
beforeEach(async () => {
  data = await openTestData({ locale: 'en' })
})
afterEach(async () => {
  vi.restoreAllMocks()
  await data.close()
})

const stored = () => db.selectFrom('categories').selectAll().orderBy('sortOrder').execute()

test('seeded categories follow the reader’s language, renamed ones keep their name', async () => {
  await seedIfEmpty()
  await ensureContributionCategory()
  await db.updateTable('categories').set({ name: 'Bagels' }).where('sortOrder', '=', 0).execute()
  const rows = await stored()

  // All rows belong to one personal scope, so their keys collapse into a single entry.
  expect(missingSeedIndexes(rows)).toEqual([data.ownerId])
  await loadSeedIndex(data.ownerId)
  expect(missingSeedIndexes(rows)).toEqual([])

  const shown = presentCategories(rows, 'ru')
  expect(shown.map(({ name }) => name)).toEqual([
    'Bagels',
    'Продукты',
    ...shown.slice(2, -1).map(() => expect.stringMatching(/[а-я]/i)),
    // No name list holds this one: only its id tells.
    'Общий бюджет',
  ])
  // The renamed row keeps its name, but its untouched description is still translated.
  expect(shown[0]?.description).toMatch(/[а-я]/)
  expect(presentCategories(rows, 'en')).toEqual(rows)
})

test('where ids cannot be worked out, names still tell, and nobody tries again', async () => {
  const digest = vi.spyOn(crypto.subtle, 'digest').mockRejectedValue(new Error('no hashing here'))
  // The map of loads outlives a test, so this one needs a user whose index was not built before.
  const row = await data.add('categories', { userId: 'without-hashes', name: 'Groceries' })
  await loadSeedIndex(row.userId)
  const tries = digest.mock.calls.length
  await loadSeedIndex(row.userId)
  expect(digest).toHaveBeenCalledTimes(tries)
  // The failed build still stored an empty index, so the key is no longer missing.
  expect(missingSeedIndexes([row])).toEqual([])
  expect(presentCategories([row], 'ru')).toMatchObject([{ name: 'Продукты' }])
})
