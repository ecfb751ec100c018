import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { db, powerSync } from '@/data/database'
import { publishBootOutcome } from '@/data/owner/bootOutcome'
import { notifyRecurringRetry } from '@/data/signals/recurringRetry'
import { clearSession, setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import { readDbOwner, signedOutIntent, writeDbOwner } from '@/services/web/browserState'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { armRecurringTriggers, disarmRecurringTriggers } from '../recurring/triggers'
import { endBrowserSession } from './browserSession'

let data: TestData

/** The service can't be reached to sign the owner out, who has unsent writes. */
beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'EUR' })
  installFakeService(() => answer(503), { transport: 'web' })
  await setSession({ userId: data.ownerId, email: 'a@kavro.test', accessToken: 'a' })
  writeDbOwner(data.ownerId)
  publishBootOutcome('local')
  armRecurringTriggers()
  await save('ru')
  await expect(endBrowserSession()).rejects.toThrow('server')
})
afterEach(async () => {
  disarmRecurringTriggers()
  await clearSession()
  await data.close()
})

const save = (locale: 'en' | 'ru') => db.updateTable('userSettings').set({ locale }).execute()
const state = () => ({ isLeaving: signedOutIntent(), owner: readDbOwner() })

test('whoever goes on after a failed sign-out stays, though all from before was sent', async () => {
  await powerSync.execute('DELETE FROM ps_crud')
  await save('en')
  await vi.waitFor(() => expect(state()).toEqual({ isLeaving: false, owner: data.ownerId }))
})

test('what the app would post by itself holds up no sign-out', async () => {
  const { id: accountId } = await data.add('accounts', { currency: 'EUR' })
  await data.add('recurringTransactions', { accountId, autoPost: true })
  notifyRecurringRetry('templates')
  await new Promise((resolve) => setTimeout(resolve, 500))
  expect(state()).toEqual({ isLeaving: true, owner: null })
})
