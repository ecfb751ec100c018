import { afterEach, expect, it, vi } from 'vitest'
import { startCrashClient } from './crashClient.ts'

// The phones' library needs a phone. What counts here is that it names one file for every frame.
vi.mock('@sentry/react-native', async () => {
  const library = await import('@sentry/browser')
  // This name ends in `.jsbundle`, so `isOfCode` accepts every frame once it is rewritten. Only a
  // check made while the stack is parsed can still drop the two false lines.
  const iteratee = (frame: object) => ({ ...frame, filename: 'app:///main.jsbundle' })
  const init: typeof library.init = (options) =>
    library.init({ ...options, integrations: [library.rewriteFramesIntegration({ iteratee })] })
  return { ...library, init }
})

afterEach(() => {
  vi.unstubAllGlobals()
})

it('takes no line of a phone’s error message for one of its stack', async () => {
  const sent: string[] = []
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    sent.push(String(body))
    return new Response('{}')
  })
  const client = await startCrashClient({
    dsn: `https://${'a'.repeat(32)}@sentry.example/1`,
    environment: 'production',
    release: 'kavro-app@1',
    native: false,
  })
  const error = new TypeError('Rent')
  error.stack = `TypeError: Rent
    at Ann (Lunch 700:5:1)
Ann@/lunch/80
    at save (address at index.android.bundle:1:2345)`
  client.captureException(error)
  // The report goes out after `captureException` has returned, so the test has to wait for it.
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  await client.close()

  expect(sent[0]).toContain('"function":"save"')
  expect(sent[0]).not.toContain('Ann')
})
