import { afterEach, expect, test, vi } from 'vitest'
import { db, powerSync } from '@/data/database'
import { clearSession, setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import { readDbOwner, signedOutIntent, writeDbOwner } from '@/services/web/browserState'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { endBrowserSession } from './browserSession'

let data: TestData
afterEach(async () => {
  await clearSession()
  await data.close()
})

test('whoever goes on after a failed sign-out stays, though all from before was sent', async () => {
  data = await openTestData()
  installFakeService(() => answer(503), { transport: 'web' })
  await setSession({ userId: data.ownerId, email: 'a@kavro.test', accessToken: 'a' })
  writeDbOwner(data.ownerId)
  const save = (locale: 'en' | 'ru') => db.updateTable('userSettings').set({ locale }).execute()
  await save('ru')

  await expect(endBrowserSession()).rejects.toThrow('server')
  expect([signedOutIntent(), readDbOwner()]).toEqual([true, null])
  await powerSync.execute('DELETE FROM ps_crud')
  await save('en')
  await vi.waitFor(() => expect([signedOutIntent(), readDbOwner()]).toEqual([false, data.ownerId]))
})
