import { beforeEach, describe, expect, it, vi } from 'vitest'
import { type AuthSession, createMemoryTokenStore, type TokenStore } from '../request/tokenStore'

const session = (userId: string, accessToken = `${userId}-1`): AuthSession => ({
  userId,
  email: `${userId}@kavro.test`,
  accessToken,
  refreshToken: `${userId}-refresh`,
})

/** The session lives as long as its module, so each test loads a new one, as a start does. */
async function start(store: TokenStore = createMemoryTokenStore()) {
  vi.resetModules()
  const { configureAuth } = await import('../request/runtime')
  configureAuth({ store, fetchImpl: fetch, baseUrl: '' })
  return import('./session')
}

/** A store whose every next operation is quicker than the one before. */
function unevenStore(): TokenStore {
  const store = createMemoryTokenStore()
  let delayMs = 20
  const wait = () => {
    delayMs -= 5
    return new Promise((resolve) => setTimeout(resolve, delayMs))
  }
  return {
    read: () => wait().then(store.read),
    write: (next) => wait().then(() => store.write(next)),
    clear: () => wait().then(store.clear),
  }
}

beforeEach(() => {
  vi.restoreAllMocks()
})

describe('the generation', () => {
  it('rises with a restore, a sign-in and an end, never with a rotation', async () => {
    const auth = await start()
    await auth.restoreSession()
    await auth.restoreSession()
    expect(auth.sessionGeneration()).toBe(1)
    await auth.setSession(session('anna'))
    expect(await auth.setRotatedSession(2, session('anna', 'anna-2'))).toBe('stored')
    expect(auth.sessionGeneration()).toBe(2)
    await auth.clearSession()
    await auth.clearSession()
    expect(auth.sessionGeneration()).toBe(4)
  })

  it('voids a rotation that began under an older session', async () => {
    const auth = await start()
    await auth.setSession(session('anna'))
    await auth.setSession(session('boris'))
    expect(await auth.setRotatedSession(1, session('anna', 'anna-2'))).toBe('changed')
    expect(auth.currentSession.get()).toEqual(session('boris'))
  })
})

describe('memory and store', () => {
  it('tells of a sign-in at once, and a slow restore does not undo it', async () => {
    const store = unevenStore()
    const auth = await start(store)
    const heard: (string | undefined)[] = []
    auth.currentSession.subscribe(() => {
      heard.push(auth.currentSession.get()?.userId)
    })

    const restoring = auth.restoreSession()
    const signingIn = auth.setSession(session('boris'))
    expect(heard).toEqual(['boris'])
    expect(await restoring).toEqual(session('boris'))
    await signingIn
    expect(auth.sessionGeneration()).toBe(1)
  })

  it('stores one change at a time, so that the last one stays', async () => {
    const store = unevenStore()
    const auth = await start(store)
    await Promise.all([auth.setSession(session('anna')), auth.setSession(session('boris'))])
    expect(await store.read()).toEqual(session('boris'))
  })

  it('goes on in memory when the store fails, and logs nothing of what it holds', async () => {
    const logged = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const refuse = () => Promise.reject(new Error('bad item: anna-refresh'))
    const auth = await start({ read: refuse, write: refuse, clear: refuse })

    expect(await auth.restoreSession()).toBeNull()
    expect(auth.sessionGeneration()).toBe(0)
    await auth.setSession(session('anna'))
    expect(await auth.setRotatedSession(1, session('anna', 'anna-2'))).toBe('memory')
    expect(auth.currentSession.get()?.accessToken).toBe('anna-2')
    await auth.clearSession()
    expect(auth.isAuthenticated()).toBe(false)
    expect(logged).toHaveBeenCalledTimes(4)
    expect(logged.mock.calls.flat().join()).not.toContain('anna')
  })
})
