/*
 * Sends one error through a sink and its real client, with only `fetch` stubbed, and searches the
 * request body for private words.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createCrashSink } from './crashSink'

afterEach(() => {
  vi.unstubAllGlobals()
})

it('puts nothing private on the wire, through the real client', async () => {
  const sent: string[] = []
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    sent.push(String(body))
    return new Response('{}')
  })
  const sink = await createCrashSink({
    dsn: `https://${'a'.repeat(32)}@sentry.example/1`,
    environment: 'production',
    release: 'kavro-app@1',
    native: false,
  })
  // `routeTemplate` turns the second path into `/transaction/:id` before the breadcrumb is stored.
  sink?.navigation('/budget', '/transaction/3f2504e0-4f89-11d3-9a0c-0305e82c3301')
  // Lines of a message look like lines of the stack below them.
  sink?.captureException(new TypeError('Ann owes 500\n    at Ann (Rent 700:5:1)\nAnn@/lunch/80'))
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  sink?.stop()

  // The type survives because it is a listed one; the message matches no known engine message, so
  // all of it is replaced.
  expect(sent[0]).toContain('"type":"TypeError","value":"<redacted>"')
  expect(sent[0]).toContain('/transaction/:id')
  expect(sent[0]).not.toMatch(/Ann|3f2504e0/)
})
