import { afterEach, beforeEach, expect, it } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import {
  createQuickQuery,
  quickQueriesQuery,
  softDeleteQuickQuery,
  updateQuickQuery,
} from './quickQueries'

let data: TestData

beforeEach(async () => {
  data = await openTestData()
})

afterEach(() => data.close())

it('keeps saved checks to their owner and to personal categories', async () => {
  const food = await data.add('categories')
  const shared = await data.add('categories', { spaceId: await data.addSpace() })
  const query = await createQuickQuery({ amount: 500, currency: 'EUR', categoryId: food.id })
  expect(await updateQuickQuery(query.id, { label: 'Tea' })).toMatchObject({
    label: 'Tea',
    categoryId: food.id,
  })
  await expect(updateQuickQuery(query.id, { categoryId: shared.id })).rejects.toMatchObject({
    name: 'NotFoundError',
    table: 'categories',
  })
  const theirs = await data.add('quickQueries', { userId: 'someone' })
  await expect(updateQuickQuery(theirs.id, { label: 'Mine' })).rejects.toMatchObject({
    name: 'NotFoundError',
    table: 'quick_queries',
  })
  await softDeleteQuickQuery(query.id)
  expect(await quickQueriesQuery.list().execute()).toEqual([])
})
