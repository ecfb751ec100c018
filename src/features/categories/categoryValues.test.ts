import { expect, test } from 'vitest'
import type { Load } from '@/data/live/load'
import { i18n } from '@/i18n'
import {
  type CategoryValues,
  categoryPatch,
  checkCategory,
  typeLock,
  valuesAtOpen,
} from './categoryValues'

const groceries: CategoryValues = {
  name: 'Groceries',
  description: 'Food and drink',
  type: 'expense',
  icon: 'old-glyph',
}

test.for<[string, Partial<CategoryValues>, object]>([
  ['a blank name', { name: ' ' }, { place: 'name', text: 'Enter a name' }],
  [
    'a long description',
    { description: 'x'.repeat(201) },
    { place: 'description', text: 'No longer than 200 characters' },
  ],
])('%s is refused at its field', ([, values, refusal]) => {
  expect(checkCategory({ ...groceries, ...values }, i18n.t)).toEqual({ ok: false, ...refusal })
})

test('a new category has the icon of its type until one is chosen', () => {
  const values = { ...valuesAtOpen(undefined), name: ' Gifts ', type: 'income' } as const
  expect(checkCategory(values, i18n.t)).toMatchObject({
    category: { name: 'Gifts', icon: 'banknote' },
  })
  expect(checkCategory({ ...values, icon: 'gift' }, i18n.t)).toMatchObject({
    category: { icon: 'gift' },
  })
})

test.for<[string, Partial<CategoryValues>, object]>([
  ['nothing that was left alone', {}, {}],
  ['a chosen icon', { icon: 'coffee' }, { icon: 'coffee' }],
  ['a removed description', { description: ' ' }, { description: '' }],
  ['a free type', { type: 'income' }, { type: 'income' }],
])('an edit writes %s', ([, values, patch]) => {
  const checked = checkCategory({ ...groceries, ...values }, i18n.t)
  expect(checked.ok && categoryPatch(groceries, checked.category, false)).toEqual(patch)
  const { type, ...rest } = { type: undefined, ...patch }
  expect(checked.ok && categoryPatch(groceries, checked.category, true)).toEqual(rest)
})

test('the type is locked until nothing is known to use the category', () => {
  const lock = (uses: Load<readonly unknown[]>, id = 'food') =>
    typeLock({ id, type: 'expense' }, uses, 'given')
  const unused = { status: 'ready', value: [] } as const
  expect([
    lock({ status: 'loading', since: 0 }),
    lock({ status: 'failed', error: new Error() }),
    lock({ status: 'ready', value: [{}] }),
    lock(unused),
    lock(unused, 'given'),
  ]).toEqual([
    'categories.typeLockedChecking',
    'categories.typeLockedUnknown',
    'categories.typeLocked',
    null,
    'categories.typeOfContributions',
  ])
})
