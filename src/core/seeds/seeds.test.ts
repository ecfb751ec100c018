import { createHash } from 'node:crypto'
import { describe, expect, it } from 'vitest'
import {
  buildSeedIndex,
  categoryNamesOf,
  presentCategory,
  SEED_NAME_TYPE_KEYS,
} from './categoryNames'
import {
  budgetPeriodIdParts,
  categoryScopeKey,
  deterministicIdInput,
  formatDeterministicUuid,
  seedCategoryIdParts,
} from './ids'
import { SEED_CATEGORIES, seedLocale } from './seeds'

const sha256 = async (text: string) => createHash('sha256').update(text).digest('hex')

describe('deterministic ids', () => {
  it('lay the digest out as a UUID', async () => {
    expect(formatDeterministicUuid(await sha256(deterministicIdInput(['abc'])))).toBe(
      'ba7816bf-8f01-5fea-8141-40de5dae2223',
    )
  })

  it('name a row by its scope', () => {
    expect(deterministicIdInput(budgetPeriodIdParts('me', 'monthly', '2025-03-01'))).toBe(
      'me|monthly|2025-03-01',
    )
    expect(categoryScopeKey({ spaceId: 'space', userId: 'me' })).toBe('space')
    expect(categoryScopeKey({ spaceId: null, userId: 'me' })).toBe('me')
  })
})

describe('presentCategory', () => {
  const category = (name: string, fields = {}) => ({
    id: 'c',
    type: 'expense',
    name,
    description: null,
    ...fields,
  })

  it.each([
    ['a seeded name', category('Продукты'), 'Groceries'],
    ['an earlier seeded name', category('Кафе и рестораны'), 'Restaurants'],
    ['a name of another type', category('Продукты', { type: 'income' }), 'Продукты'],
    ['a name of its own', category('Сыр'), 'Сыр'],
    ['a name that every object has', category('constructor'), 'constructor'],
  ])('translates %s by type and name', (_, shown, name) => {
    expect(presentCategory(shown, 'en').name).toBe(name)
  })

  it('hands back the same object when nothing changes', () => {
    const groceries = category('Groceries')
    expect(presentCategory(groceries, 'en')).toBe(groceries)
  })

  it('recognises a renamed category and the contribution category by their ids', async () => {
    const index = await buildSeedIndex('me', sha256)
    expect(index.size).toBe(SEED_CATEGORIES.length + 1)
    const id = formatDeterministicUuid(
      await sha256(deterministicIdInput(seedCategoryIdParts('me', 'pets'))),
    )
    const renamed = category('Рекс', { id, description: 'Корм, ветеринар, груминг, игрушки' })
    expect(presentCategory(renamed, 'en', index)).toEqual({
      ...renamed,
      description: 'Food, vet, grooming, toys',
    })
    const [contributionId = ''] = [...index].find(([, key]) => key === 'contribution') ?? []
    const shared = category('Shared budget', { id: contributionId })
    expect(presentCategory(shared, 'ru', index).name).toBe('Общий бюджет')
  })

  it('never matches by a name that two categories bear', () => {
    expect([...SEED_NAME_TYPE_KEYS.values()]).not.toContain(null)
    const look = { type: 'expense', icon: 'gift', color: '#000000' } as const
    const { nameTypeKeys } = categoryNamesOf({
      categories: [
        { key: 'a', ...look },
        { key: 'b', ...look },
      ],
      names: { ru: { a: 'Разное', b: 'Разное' }, en: { a: 'Misc', b: 'Mixed' } },
      descriptions: { ru: {}, en: {} },
      contributionName: { ru: '', en: '' },
    })
    expect(nameTypeKeys.get('expense|Разное')).toBeNull()
    expect(nameTypeKeys.get('expense|Misc')).toBe('a')
  })
})

it('seeds in Russian for exactly "ru"', () => {
  expect(['ru', 'RU', 'ru-RU', 'de'].map(seedLocale)).toEqual(['ru', 'en', 'en', 'en'])
})
