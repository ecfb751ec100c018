import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { API_PATHS } from '@/core'
import { databaseInstance } from '@/data/database'
import { checkpointFailed } from '@/data/database/syncHealth'
import { createPlatformKv } from '@/platform/kv'
import { clearSession, setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { claimDevice } from '../owner/binding'
import { prepareAttachment } from '../owner/signIn'
import { handleClockJump } from './clockJump'
import {
  disconnectAndClear,
  isSyncConnected,
  reconnectSync,
  startSync,
  stopInFlight,
  stopSync,
  syncDue,
} from './start'

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_KAVRO_API_URL = 'http://service.test'
  process.env.EXPO_PUBLIC_KAVRO_SYNC_URL = 'http://service.test'
})

let data: TestData
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The service gives out tokens, but its stream never answers.
  installFakeService(({ path }) =>
    answer(200, path === API_PATHS.powerSyncToken ? { token: 'token' } : { personal_epoch: 0 }),
  )
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => {
    return new Promise((_resolve, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason))
    })
  })
  data = await openTestData()
  await signIn(data.ownerId)
})
afterEach(async () => {
  await stopSync()
  await data.close()
  vi.unstubAllGlobals()
})

const signIn = (userId: string) =>
  setSession({ userId, email: 'a@kavro.test', accessToken: 'a', refreshToken: 'r' })

/** Holds up the end of the connection, as an upload under way does; gives the release. */
function slowDisconnect(): () => void {
  const database = databaseInstance.get()
  const disconnect = database.disconnect.bind(database)
  let release = () => {}
  const held = new Promise<void>((resolve) => {
    release = resolve
  })
  vi.spyOn(database, 'disconnect').mockImplementationOnce(() => held.then(disconnect))
  return release
}

test('all who start at once share one connection, which need not be up yet', async () => {
  const connect = vi.spyOn(databaseInstance.get(), 'connect')
  expect(await Promise.all([startSync(), startSync()])).toEqual(['connected', 'connected'])
  expect(await startSync()).toBe('already')
  expect(connect).toHaveBeenCalledOnce()
  expect(databaseInstance.get().connected).toBe(false)
  await stopSync()
  await clearSession()
  expect(await startSync()).toBe('no-session')
})

test('a stop overtakes a connection that is being made', async () => {
  const starting = startSync()
  await stopSync()
  expect(await starting).toBe('stopped')
  expect(isSyncConnected()).toBe(false)
})

test('a sign-in during the end of the last session connects once that is over', async () => {
  await startSync()
  const release = slowDisconnect()
  const stopping = stopSync()
  expect(await startSync()).toBe('already')
  await claimDevice(createPlatformKv(), data.ownerId)
  const signingIn = prepareAttachment(data.ownerId)
  release()
  await stopping
  expect(await signingIn).toBe('attach')
  expect(isSyncConnected()).toBe(true)
})

test('the connection ends with its session, or the next user would get what is queued', async () => {
  await startSync()
  await signIn('somebody-else')
  await stopInFlight()
  expect(isSyncConnected()).toBe(false)
})

test('a connection is due only once a sign-in is settled', async () => {
  const due = [syncDue.get()]
  await startSync()
  due.push(syncDue.get())
  await clearSession()
  due.push(syncDue.get())
  await signIn(data.ownerId)
  due.push(syncDue.get())
  expect(due).toEqual([false, true, false, false])
})

test('a stop ends a restart of the stream, too', async () => {
  await startSync()
  const release = slowDisconnect()
  const restarting = reconnectSync()
  const stopping = stopSync()
  release()
  await Promise.all([restarting, stopping, stopInFlight()])
  expect(isSyncConnected()).toBe(false)
})

test('a restart of the stream leaves a stop that is under way alone', async () => {
  await startSync()
  const release = slowDisconnect()
  const stopping = stopSync()
  const restarting = reconnectSync()
  release()
  await Promise.all([restarting, stopping])
  expect(isSyncConnected()).toBe(false)
})

test.each([
  ['a sleep', 8 * 3_600_000],
  ['a clock set back', -90_000],
])('%s restarts the stream, unless someone else signs in meanwhile', async (_, jumpMs) => {
  await startSync()
  const connect = vi.spyOn(databaseInstance.get(), 'connect')
  handleClockJump(jumpMs)
  handleClockJump(jumpMs)
  await vi.waitFor(() => expect(connect).toHaveBeenCalledOnce())

  const release = slowDisconnect()
  handleClockJump(jumpMs)
  await signIn('somebody-else')
  release()
  await reconnectSync()
  expect([isSyncConnected(), connect.mock.calls.length]).toEqual([false, 1])
})

test('what became of the wiped database’s connection does not count for the new one', async () => {
  const starting = startSync()
  checkpointFailed.set(true)
  await disconnectAndClear()
  expect(await starting).toBe('stopped')
  expect(checkpointFailed.get()).toBe(false)
  expect(await startSync()).toBe('connected')
})
