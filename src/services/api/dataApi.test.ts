import { beforeEach, expect, it, vi } from 'vitest'
import { CLIENT_CAPABILITIES_HEADER, WEB_PROTOCOL_HEADER } from '@/core'
import { clearSession, currentSession, setSession } from '../session/session'
import { answer, installFakeService } from '../testing/fakeService'
import { postCrudBatch, unregisterPushDeviceRequest } from './dataApi'
import { acceptInvite, deleteSpace } from './spacesApi'

beforeEach(async () => {
  installFakeService(() => answer(204))
  await setSession({ userId: 'anna', email: 'a', accessToken: 'a1', refreshToken: 'r1' })
})

it('uploads with the abilities of the app version that queued the writes', async () => {
  const { calls } = installFakeService(() => answer(200, { applied: 0, skipped: [], rejected: [] }))
  await postCrudBatch([])
  await postCrudBatch([], 'spaces')
  expect(calls.map(({ headers }) => headers.get(CLIENT_CAPABILITIES_HEADER))).toEqual([
    'spaces,fx,contribution-agreement,recurring-currency',
    'spaces',
  ])
  expect(calls[0]?.headers.get(WEB_PROTOCOL_HEADER)).toBe('1')
})

it('releases the push token without touching the session', async () => {
  const { calls } = installFakeService(() => answer(401))
  await unregisterPushDeviceRequest(4000)
  expect(calls).toHaveLength(1)
  expect(currentSession.get()?.userId).toBe('anna')
  await clearSession()
  await unregisterPushDeviceRequest(4000)
  expect(calls).toHaveLength(1)
})

it('takes a space that is already gone as deleted, and nothing else', async () => {
  const service = installFakeService(() => answer(404))
  await deleteSpace('id', 'password')
  service.respond = () => answer(403, { code: 'password_invalid' })
  await expect(deleteSpace('id', 'password')).rejects.toMatchObject({ code: 'password_invalid' })
})

it("joins a space from the user's own calendar day on", async () => {
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 0, 30), toFake: ['Date'] })
  const { calls } = installFakeService(() =>
    answer(200, { spaceId: '0b0e7c1e-6f0a-4c54-9d0a-2f8f0c6a7d11' }),
  )
  await acceptInvite({ code: 'ABCD1234', displayName: 'Anna' })
  expect(calls[0]?.body).toMatchObject({ localDay: '2024-03-05' })
  vi.useRealTimers()
})
