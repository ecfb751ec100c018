import { afterEach, beforeEach, expect, it } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { getUserSettings, updateUserSettings } from './settings'

let data: TestData

beforeEach(async () => {
  data = await openTestData()
})

afterEach(() => data.close())

it('changes only the settings that are named', async () => {
  const before = await getUserSettings()
  const after = await updateUserSettings({ weekStart: 'sunday' })
  expect(after).toEqual({ ...before, weekStart: 'sunday', updatedAt: after.updatedAt })
})
