import { afterEach, expect, it, vi } from 'vitest'
import { answer, installFakeService } from '../testing/fakeService'
import { setSigningOutInThisTab } from '../web/browserState'
import { followOtherTabs } from './otherTabs'
import { currentSession, setSession } from './session'

afterEach(() => {
  vi.unstubAllGlobals()
})

it('ends the session and starts anew when another tab signed out, unless this one does', async () => {
  const page = new EventTarget()
  vi.stubGlobal('window', page)
  installFakeService(() => answer(204), { transport: 'web' })
  await setSession({ userId: 'anna', email: 'a', accessToken: 'a1' })
  const reload = vi.fn()
  followOtherTabs(reload)
  const tell = (newValue: string | null) =>
    page.dispatchEvent(
      Object.assign(new Event('storage'), { key: 'kavro.signed-out-intent', newValue }),
    )

  tell(null)
  setSigningOutInThisTab(true)
  tell('1')
  setSigningOutInThisTab(false)
  expect(currentSession.get()?.userId).toBe('anna')
  tell('1')
  expect(currentSession.get()).toBeNull()
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
})
