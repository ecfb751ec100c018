import { afterAll, expect, jest, test } from '@jest/globals'
import { userEvent } from '@testing-library/react-native'
import { router } from 'expo-router'
import { renderRouter, screen, waitFor } from 'expo-router/testing-library'
import { createQuickQuery, softDeleteQuickQuery } from '@/data/access/quickQueries'
import { db } from '@/data/database'
import { ownerId } from '@/data/owner/owner'
import { type SampleTable, sampleRow } from '../data/samples'
import { removeDevice } from './databaseClient'

const user = userEvent.setup()
const ID = '0f8fad5b-d9cb-469f-a165-70867728950e'

const press = async (testID: string) => user.press(await screen.findByTestId(testID))
const isTold = () => screen.findByText(/This record is no longer on the device/)

afterAll(removeDevice)

test('a record that another device has deleted leaves its screen, which can be closed', async () => {
  // The router's helper stops the clock, which a real database can't do without.
  jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)
  const app = renderRouter('src/routes')
  await app
  await press('consent-not-now')
  await screen.findByTestId('nav-bar')
  const closes = async () => {
    await press('overlay-header-close')
    await waitFor(() => expect(app.getPathname()).toBe('/'))
  }

  for (const kind of ['transaction', 'recurring', 'account']) {
    router.push(`/${kind}/${ID}`)
    await isTold()
    await closes()
  }

  const half = { ...sampleRow('transactions', ownerId()), contributionId: ID }
  await db.insertInto<SampleTable>('transactions').values(half).execute()
  router.push(`/space/contribution/${ID}`)
  await screen.findByTestId('contribution-card')
  await db.updateTable('transactions').set({ deletedAt: new Date() }).execute()
  await isTold()
  await closes()

  const { id } = await createQuickQuery({ label: 'Lunch', amount: 5, currency: 'USD' })
  await press('nav-quick')
  await press(`quick-card-${id}`)
  await screen.findByTestId('quick-save')
  await softDeleteQuickQuery(id)
  await isTold()
  expect(screen.queryByTestId('quick-save')).toBeNull()
})
