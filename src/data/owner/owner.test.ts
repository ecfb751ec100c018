import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db } from '../database'
import { deviceCurrency } from './deviceCurrency'
import { deterministicId } from './ids'
import {
  AmbiguousLocalOwnerError,
  ensureOwner,
  ensureSettingsForUser,
  foreignOwner,
  forgetOwner,
  localOwner,
  ownerId,
} from './owner'

let data: TestData
beforeEach(async () => {
  data = await openTestData({ owner: null })
})
afterEach(() => data.close())

test('a new device gets one owner, whoever asks first', async () => {
  const heard = vi.fn()
  const unsubscribe = localOwner.subscribe(heard)
  expect(ownerId).toThrow('the owner is not known yet')
  const [owner, same] = await Promise.all([ensureOwner(), ensureOwner()])
  unsubscribe()

  expect(same).toBe(owner)
  expect(heard).toHaveBeenCalledTimes(1)
  expect(ownerId()).toBe(owner.userId)
  expect(owner.settings).toMatchObject({ id: owner.userId, personalEpoch: 0, weekStart: 'monday' })
  expect(await db.selectFrom('userSettings').selectAll().execute()).toEqual([owner.settings])
})

test('settings that are there name the owner, even when deleted', async () => {
  await data.add('userSettings', { userId: 'known', deletedAt: new Date() })
  expect(await ensureOwner()).toMatchObject({ userId: 'known' })
})

test('between two owners none is chosen, until one is gone', async () => {
  await data.add('userSettings', { userId: 'a' })
  await data.add('userSettings', { userId: 'b' })
  await expect(ensureOwner()).rejects.toThrow(new AmbiguousLocalOwnerError(['a', 'b']))
  expect(localOwner.get()).toBeNull()
  await db.deleteFrom('userSettings').where('userId', '=', 'b').execute()
  expect(await ensureOwner()).toMatchObject({ userId: 'a' })
})

test('a signed-in user gets settings once', async () => {
  expect(await ensureSettingsForUser('u')).toMatchObject({ id: 'u', userId: 'u' })
  expect(localOwner.get()).toBe('u')
  forgetOwner()
  expect(await ensureSettingsForUser('u')).toBeNull()
  expect(localOwner.get()).toBeNull()
})

test('finds an owner beyond the known ones', async () => {
  expect(await foreignOwner([])).toBeNull()
  await data.add('userSettings', { userId: 'a' })
  expect(await foreignOwner([])).toBe('a')
  expect(await foreignOwner(['a'])).toBeNull()
  expect(await foreignOwner(['b'])).toBe('a')
})

test.each([
  [{ languageTag: 'ru-RU', currencyCode: 'RUB', regionCode: 'DE' }, 'Europe/Belgrade', 'RUB'],
  [{ languageTag: 'de-DE', currencyCode: null, regionCode: 'DE' }, 'Europe/Belgrade', 'EUR'],
  [{ languageTag: 'sr', currencyCode: null, regionCode: null }, 'Europe/Belgrade', 'RSD'],
  [{ languageTag: 'en', currencyCode: null, regionCode: null }, null, undefined],
])('a device with %j in %s lives with %s', (locale, timeZone, currency) => {
  expect(deviceCurrency(locale, timeZone)).toBe(currency)
})

test('the same parts give the same id on every device', async () => {
  expect(await deterministicId(['space', 'monthly', '2026-03-01'])).toBe(
    '18fd3405-bd15-540e-bdcf-31e1aea0097c',
  )
})
