import { beforeEach, describe, expect, it, vi } from 'vitest'
import { ownerNotes } from '@/platform/ownerNotes'
import { clientOutdated } from '../request/clientOutdated'
import { answer, installFakeService } from '../testing/fakeService'
import {
  clearOwnerData,
  clearSignedOutIntent,
  dbFileClean,
  readDbOwner,
  setNoRemember,
  setSignedOutIntent,
  writeDbOwner,
} from '../web/browserState'
import { accountDeletedNotice, dismissAccountDeletedNotice } from './accountDeletedNotice'
import {
  type CookieRefresh,
  decideWebBoot,
  restoreWebSession,
  type WebDbHolder,
} from './browserBoot'
import { clearSession, currentSession } from './session'
import { dismissSignedOutNotice, signedOutNotice } from './signedOutNotice'

const ANNA = '0b0e7c1e-6f0a-4c54-9d0a-2f8f0c6a7d11'
const signedInAnswer = () =>
  answer(200, {
    accessToken: 'a1',
    user: { id: ANNA, email: 'a@kavro.test', createdAt: '2024-05-01T12:00:00Z' },
  })

const session = { userId: 'anna', email: 'a@kavro.test', accessToken: 'a1' }
const ok: CookieRefresh = { kind: 'ok', session }
const signedOut = { kind: 'signed-out', notice: false }

describe('decideWebBoot', () => {
  it.each([
    // owner, not remembered, clean, the cookie's answer, the decision
    [null, false, true, ok, { kind: 'restored', session, wipe: true }],
    ['anna', false, false, ok, { kind: 'restored', session, wipe: false }],
    ['boris', false, false, ok, { kind: 'restored', session, wipe: true }],
    ['anna', false, false, { kind: 'offline' }, { kind: 'offline' }],
    ['anna', false, false, { kind: 'deleted' }, { ...signedOut, wipe: true, deleted: true }],
    [null, false, true, { kind: 'deleted' }, { ...signedOut, wipe: false, deleted: true }],
    [null, false, false, { kind: 'expired' }, { ...signedOut, wipe: true }],
    [null, true, true, { kind: 'expired' }, { ...signedOut, wipe: false }],
    ['anna', true, false, { kind: 'expired' }, { ...signedOut, wipe: true }],
    ['anna', false, false, { kind: 'expired' }, { ...signedOut, wipe: false, notice: true }],
  ] as const)('owner %s, not remembered %s, clean %s, cookie %j', async (...row) => {
    const [owner, notRemembered, clean, refresh, decision] = row
    const decided = await decideWebBoot(false, owner, notRemembered, clean, async () => refresh)
    expect(decided).toEqual(decision)
  })

  it('does not ask the cookie after the user signed out', async () => {
    const refresh = vi.fn()
    const decided = await decideWebBoot(true, 'anna', false, false, refresh)
    expect(decided).toEqual({ ...signedOut, wipe: false })
    expect(refresh).not.toHaveBeenCalled()
  })
})

describe('restoreWebSession', () => {
  const deleteFile = vi.fn(async () => {})
  const holder: WebDbHolder = { exclusive: (work) => work(), deleteFile }

  beforeEach(async () => {
    installFakeService(() => answer(204), { transport: 'web' })
    await clearSession()
    clearOwnerData()
    clearSignedOutIntent()
    setNoRemember(false)
    dismissSignedOutNotice()
    await dismissAccountDeletedNotice()
    deleteFile.mockClear()
  })

  it("deletes another user's database and leaves the new one to the signed-in user", async () => {
    writeDbOwner('boris')
    await ownerNotes.set('kavro.note', 'about Boris')
    installFakeService(signedInAnswer, { transport: 'web' })
    await restoreWebSession(holder)
    expect(deleteFile).toHaveBeenCalledOnce()
    expect([readDbOwner(), await ownerNotes.get('kavro.note')]).toEqual([ANNA, null])
    expect(currentSession.get()).toEqual({ userId: ANNA, email: 'a@kavro.test', accessToken: 'a1' })
    await restoreWebSession(holder)
    expect(deleteFile).toHaveBeenCalledOnce()
  })

  it('leaves alone what another tab settled while this one waited', async () => {
    writeDbOwner('boris')
    installFakeService(signedInAnswer, { transport: 'web' })
    await restoreWebSession({
      deleteFile,
      exclusive: (work) => {
        writeDbOwner(ANNA)
        return work()
      },
    })
    expect(deleteFile).not.toHaveBeenCalled()
  })

  it('changes nothing when the service cannot be asked', async () => {
    writeDbOwner('boris')
    installFakeService(() => answer(503), { transport: 'web' })
    await expect(restoreWebSession(holder)).rejects.toThrow('web boot')
    expect(deleteFile).not.toHaveBeenCalled()
    expect(readDbOwner()).toBe('boris')
  })

  it('says so when the service no longer speaks with this build', async () => {
    installFakeService(() => answer(426, { code: 'client_outdated' }), { transport: 'web' })
    await expect(restoreWebSession(holder)).rejects.toThrow('web boot')
    expect(clientOutdated.get()).toBe(true)
  })

  it('keeps the data of an expired session and says that it ended', async () => {
    writeDbOwner(ANNA)
    installFakeService(() => answer(401), { transport: 'web' })
    await restoreWebSession(holder)
    expect(deleteFile).not.toHaveBeenCalled()
    expect(signedOutNotice.get()).toBe(true)
  })

  it('deletes the data of a deleted account and says so', async () => {
    writeDbOwner(ANNA)
    installFakeService(() => answer(401, { code: 'account_deleted' }), { transport: 'web' })
    await restoreWebSession(holder)
    expect(deleteFile).toHaveBeenCalledOnce()
    expect([readDbOwner(), dbFileClean()]).toEqual([null, true])
    expect(accountDeletedNotice.get()).toBe(true)
  })

  it('sends nothing after a sign-out, and keeps the data', async () => {
    writeDbOwner(ANNA)
    setSignedOutIntent()
    const { calls } = installFakeService(signedInAnswer, { transport: 'web' })
    await restoreWebSession(holder)
    expect(calls).toEqual([])
    expect(deleteFile).not.toHaveBeenCalled()
    expect(currentSession.get()).toBeNull()
  })
})
