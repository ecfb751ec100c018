import { expect, it, vi } from 'vitest'
import { sessionTransport } from './start'

it.each([
  ['android', 'https://api.kavro.test', 'cookie', 'native'],
  ['web', 'https://api.kavro.test', 'cookie', 'web'],
  ['web', '', 'cookie', 'native'],
  ['web', '', 'device', 'native'],
  ['web', 'http://127.0.0.1:8080', 'device', 'native'],
  ['web', 'http://[::1]:8080', 'device', 'native'],
] as const)('on %s against %j with the %s setting goes %s', (platform, url, setting, transport) => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  expect(sessionTransport(platform, url, setting)).toBe(transport)
})

it.each(['https://api.kavro.test', 'http://localhost.kavro.test', 'http://127.0.0.1@kavro.test'])(
  'refuses to keep refresh tokens in a page that speaks with %s',
  (url) => {
    expect(() => sessionTransport('web', url, 'device')).toThrow('on this machine')
  },
)

it('starts alone without a service: no request, no session, no failure', async () => {
  const fetched = vi.spyOn(globalThis, 'fetch')
  const { initAuth, settleBrowserSession } = await import('./start')
  const { login } = await import('../api/signInApi')
  await settleBrowserSession({ exclusive: (work) => work(), deleteFile: async () => {} })
  await initAuth()
  const signIn = login({ email: 'a@kavro.test', password: 'long enough' })
  await expect(signIn).rejects.toMatchObject({ code: 'network', status: 0 })
  expect(fetched).not.toHaveBeenCalled()
})
