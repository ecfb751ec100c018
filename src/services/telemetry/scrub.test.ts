/*
 * Feeds the scrubbing with reports, messages and code locations that hold private data, and
 * compares the results whole. The first tests cover the rebuilding of a report and its refusal;
 * the tables below cover the text rules that the rebuilding relies on.
 */
import { expect, it } from 'vitest'
import { scrubBreadcrumb, scrubSentryEvent } from './scrub'
import { REDACTED, scrubCodeLocation, scrubMessage } from './scrubText'

/**
 * Upper case, so the id is found only if the patterns ignore case.
 */
const ID = '3F2504E0-4F89-11D3-9A0C-0305E82C3301'

it('builds a report only from what is foreseen', () => {
  // Each frame meets another rule. The hyphen in 'save-ann' turns the function into '?'. A package
  // is cut to its last piece, and the 20 hexadecimal digits of the third are dropped as
  // token-like, though its frame stays. The last file name ends in `.js` but has blanks, so that
  // frame counts as message text and goes.
  const report = {
    event_id: 'e1',
    level: 'error',
    user: { email: 'ann@example.com' },
    request: { url: 'https://app/x' },
    extra: { note: 'secret' },
    server_name: 'Ann’s phone',
    message: 'Rent for Ann',
    logentry: { message: 'Load failed', params: ['Ann'] },
    transaction: `/account/${ID}`,
    tags: { platform: 'web', email: 'ann@example.com' },
    contexts: { os: { name: 'Android', device_name: 'Ann' }, culture: { locale: 'ru' } },
    sdk: { name: 'sdk', settings: { infer_ip: 'auto' } },
    breadcrumbs: [
      { category: 'fetch', data: { url: 'https://api/spaces' } },
      { category: 'navigation', data: { from: `/transaction/${ID}`, to: '/nowhere/ann' } },
    ],
    debug_meta: { images: [{ type: 'sourcemap', code_file: `/${ID}/main.js`, owner: 'Ann' }] },
    exception: {
      values: [
        {
          type: 'AnnError',
          value: 'Ann owes 500',
          mechanism: { type: 'generic', source: 'ann@example.com', data: { note: 'secret' } },
          stacktrace: {
            registers: { x0: 'secret' },
            frames: [
              { function: 'save-ann', filename: 'app.js', vars: { name: 'Ann' }, lineno: 7 },
              { function: 'Object.save [as go]', package: '/data/app/~~ab/libhermes.so' },
              { function: 'x', package: '/data/a1b2c3d4e5f6a7b8c9d0' },
              { function: 'Ann', filename: 'Lunch 500, see menu.js', lineno: 80 },
            ],
          },
        },
      ],
    },
  }

  // Comparing the whole object makes the test fail for any extra field that slips through, not
  // just for those planted above.
  expect(scrubSentryEvent<unknown>(report)).toEqual({
    event_id: 'e1',
    level: 'error',
    message: REDACTED,
    logentry: { message: 'Load failed' },
    transaction: '/account/:id',
    tags: { platform: 'web' },
    contexts: { os: { name: 'Android' } },
    sdk: { name: 'sdk', settings: { infer_ip: 'never' } },
    breadcrumbs: [{ category: 'navigation', data: { from: '/transaction/:id', to: 'other' } }],
    debug_meta: { images: [{ type: 'sourcemap', code_file: '/:id/main.js' }] },
    exception: {
      values: [
        {
          type: 'Error',
          value: REDACTED,
          mechanism: { type: 'generic' },
          stacktrace: {
            frames: [
              { function: '?', filename: 'app.js', lineno: 7 },
              { function: 'Object.save [as go]', package: 'libhermes.so' },
              { function: 'x' },
            ],
          },
        },
      ],
    },
  })
})

it('drops what it cannot read', () => {
  expect(scrubSentryEvent('boom')).toBeNull()
  // `listOf` throws on the text, and `scrubSentryEvent` turns that into null, so the report is
  // dropped whole instead of sent in part.
  expect(scrubSentryEvent({ exception: { values: 'boom' } })).toBeNull()
  expect(scrubBreadcrumb(undefined)).toBeNull()
})

// Patterns must match from start to end: 'Failed to fetch' passes, but the same words with an
// address after them are redacted. Quoted property names may be data and are replaced, while names
// in an evaluated expression come from code and stay.
it.each([
  [
    "Cannot read properties of undefined (reading 'email')",
    "Cannot read properties of undefined (reading '<prop>')",
  ],
  ["Cannot read property 'Ann' of null", "Cannot read property '<prop>' of null"],
  ["Property 'Ann' doesn't exist", "Property '<prop>' doesn't exist"],
  ["null is not an object (evaluating 'a.b.c')", "null is not an object (evaluating 'a.b.c')"],
  ['db.save is not a function (it is undefined)', 'db.save is not a function (it is undefined)'],
  ['Failed to fetch', 'Failed to fetch'],
  ['Failed to fetch ann@example.com', REDACTED],
  [
    'Minified React error #418; visit https://react.dev/errors/418?args[]=Ann',
    'Minified React error #418',
  ],
  [42, REDACTED],
])('the message %j becomes %j', (message, sent) => {
  expect(scrubMessage(message)).toBe(sent)
})

// The query and fragment go first, so `entry.js#x` still counts as code. In a URL the login before
// `@` is cut and a numeric host with its port becomes 'ip'. A path that isn't code is reduced to
// its screen or '/other'. Without a scheme, a piece of 32 hexadecimal digits becomes `:id`. The
// last case is one character over the limit of 2048.
it.each([
  [`https://ann:pw@10.0.0.1:8443/transaction/${ID}?q=1`, 'https://ip/transaction/:id'],
  ['https://app.example/ann/secret', 'https://app.example/other'],
  [`https://app.example/_expo/${ID}/entry.js#x`, 'https://app.example/_expo/:id/entry.js'],
  ['/var/0123456789abcdef0123456789abcdef/main.jsbundle', '/var/:id/main.jsbundle'],
  ['/home/ann@example.com/main.js', REDACTED],
  ['main.bundle', 'main.bundle'],
  ['a'.repeat(2049), REDACTED],
])('the location %s becomes %s', (location, sent) => {
  expect(scrubCodeLocation(location)).toBe(sent)
})
