import { expect, test } from 'vitest'
import { consentLinkOf, readConsentLink } from './consentLink'

test('a link brings back the request that it was made for', () => {
  const request = 'a+b/c= d&error=x'
  const [path = '', fragment = ''] = consentLinkOf(request).split('#')
  expect(readConsentLink(path, fragment)).toEqual({ kind: 'request', request })
})

test.each([
  ['/oauth/consent//', '#request=abc&error=unavailable', 'abc'],
  ['/oauth/consent', `request=${'x'.repeat(3000)}`, 'x'.repeat(3000)],
  ['/oauth/consent', `#request=${'x'.repeat(3001)}`, 'invalid_request'],
  ['/oauth/consent', '#request=', 'invalid_request'],
  ['/oauth/consent', '#error=expired_request', 'expired_request'],
  ['/oauth/consent', '#error=constructor', 'invalid_request'],
  ['/oauth/consent', '#other=1', null],
  ['/oauth/consent/more', '#request=abc', null],
  ['/OAuth/consent', '#request=abc', null],
  ['/', '#request=abc', null],
])('%s with %s', (path, fragment, asked) => {
  const found = readConsentLink(path, fragment)
  expect(found?.kind === 'request' ? found.request : (found?.error ?? null)).toBe(asked)
})
