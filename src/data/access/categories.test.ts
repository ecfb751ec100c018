/*
 * Checks the rules for creating, editing and listing categories against a test database that is
 * opened before each test and closed after it. Most rows are made through createCategory from the
 * food template, so a test names only the fields it is about.
 */
import { afterEach, beforeEach, expect, it } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db } from '../database'
import {
  categoriesQuery,
  contributionCategoryId,
  createCategory,
  type NewCategory,
  updateCategory,
} from './categories'
import { softDelete } from './rules'

let data: TestData

beforeEach(async () => {
  data = await openTestData()
})

afterEach(() => data.close())

const food = (fields: Partial<NewCategory> = {}): NewCategory => ({
  name: 'Food',
  type: 'expense',
  icon: 'utensils',
  color: '#f59e0b',
  ...fields,
})

it('trims a description, and takes a blank one for none', async () => {
  expect(await createCategory(food({ description: '   ' }))).toMatchObject({ description: null })
  // The text is 204 characters long with its spaces. It fits the limit of 200 only because
  // trimming comes before the length check.
  const long = `  ${'x'.repeat(200)}  `
  const category = await createCategory(food({ description: long }))
  expect(category.description).toHaveLength(200)
  await expect(createCategory(food({ description: 'x'.repeat(201) }))).rejects.toThrow()
  // Fields that an edit leaves out are not reset.
  expect(await updateCategory(category.id, { sortOrder: 3 })).toMatchObject({
    description: category.description,
    sortOrder: 3,
  })
})

it('has a parent of its own type, and not itself', async () => {
  const parent = await createCategory(food())
  const child = await createCategory(food({ parentId: parent.id }))
  // The child would be income under an expense parent. The check needs the stored parent, so the
  // input's shape alone can't reveal it.
  await expect(createCategory(food({ parentId: parent.id, type: 'income' }))).rejects.toThrow(
    'Category type income cannot have parent of type expense',
  )
  await expect(updateCategory(child.id, { parentId: child.id })).rejects.toThrow(
    'Category cannot be its own parent',
  )
  // An explicit null detaches the child, unlike a patch that leaves parentId out.
  expect(await updateCategory(child.id, { parentId: null })).toMatchObject({ parentId: null })
})

it('stays an expense where contributions are booked', async () => {
  // The category is recognised by its derived id alone, so the row has to be added under that id.
  const { id } = await data.add('categories', { id: await contributionCategoryId(data.ownerId) })
  await expect(updateCategory(id, { type: 'income' })).rejects.toThrow('stays an expense')
  expect(await updateCategory(id, { name: 'Flat' })).toMatchObject({ type: 'expense' })
})

it('is listed in order until it is deleted', async () => {
  const names = async () => (await categoriesQuery.list().execute()).map(({ name }) => name)
  const tea = await createCategory(food({ name: 'Tea' }))
  await createCategory(food({ name: 'Bread', archived: true }))
  await createCategory(food({ name: 'Salary', type: 'income', sortOrder: -1 }))
  // Salary leads with -1. Bread and Tea share the default 0 and fall back to their names, though
  // Tea was created first. Bread is archived and still listed.
  expect(await names()).toEqual(['Salary', 'Bread', 'Tea'])
  await softDelete(db, 'categories', tea.id)
  expect(await names()).toEqual(['Salary', 'Bread'])
})
