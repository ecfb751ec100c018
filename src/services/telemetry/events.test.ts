/*
 * Checks what usage statistics may carry: catalog events and values, screens without ids, rough
 * counts and well-formed versions.
 */
import { expect, it } from 'vitest'
import { scrubPosthogEvent } from './analyticsEvent'
import { droppedCount, EVENT_CATALOG, forbidden, sanitizeProps, toBucket } from './events'
import { routeTemplate } from './routes'
import { appDist, appVersion } from './settings'

const ID = '3f2504e0-4f89-11d3-9a0c-0305e82c3301'

it('keeps only listed properties with listed values, and counts the rest', () => {
  // The counter lasts for the whole run and is never reset, so only the difference is compared.
  const before = droppedCount()
  const props = { cold: true, platform: 'android', app_version: '2.15', toString: 'x', note: 'Ann' }
  expect(sanitizeProps('app_opened', props)).toEqual({ cold: true, platform: 'android' })
  expect(sanitizeProps('recurring_posted', { count: '2-5' })).toEqual({ count: '2-5' })
  expect(sanitizeProps('toString', {})).toBeNull()
  // Three properties of the first event (`app_version`, since only '1' to '99' are listed,
  // `toString` and `note`) and the unknown event `toString` make four. Both `toString` cases hold
  // because only own keys are looked up.
  expect(droppedCount() - before).toBe(4)
})

it('lists no value that its own filter would refuse', () => {
  // `passes` asks for a listed value that is also not `forbidden`, so a value failing here could
  // never be sent. 'invalid_credentials' has 19 characters, under the 21 that count as a token.
  const values = Object.values(EVENT_CATALOG).flatMap((props) => Object.values(props).flat())
  expect(values.filter((value) => forbidden(value))).toEqual([])
})

it('cuts down what an analytics client adds by itself', () => {
  const event = {
    event: 'app_opened',
    uuid: 'kept',
    $set: { name: 'Ann' },
    properties: {
      distinct_id: ID,
      $os_version: '14.0.100',
      $device_model: 'SM-1234',
      $time: 1700000000.5,
      $current_url: 'https://app/x',
      cold: false,
    },
  }
  // `$os_version` stays although its '100' has the three digits in a row that `forbidden` refuses
  // in catalog values.
  expect(scrubPosthogEvent(event)).toEqual({
    event: 'app_opened',
    uuid: 'kept',
    properties: { distinct_id: ID, $os_version: '14.0.100', $time: 1700000000.5, cold: false },
  })
  expect(scrubPosthogEvent({ event: '$pageview', properties: {} })).toBeNull()
})

it.each([
  [`/transaction/${ID.toUpperCase()}`, '/transaction/:id'],
  ['https://app.example/space?code=1', '/space'],
  ['/budget//', '/budget'],
  ['', '/'],
  ['/Budget', 'other'],
  ['/account/7', 'other'],
  [undefined, 'other'],
])('the path %s is the screen %s', (path, template) => {
  // Only a UUID becomes `:id`, so `/account/7` matches no screen; empty pieces between slashes are
  // skipped.
  expect(routeTemplate(path)).toBe(template)
})

it('rounds counts to buckets', () => {
  const counts = [Number.NaN, -1, 0, 1, 5, 6, 20, 21]
  expect(counts.map(toBucket)).toEqual(['0', '0', '0', '1', '2-5', '6-20', '6-20', '21+'])
})

it('tells a version only in its accepted form', () => {
  const texts = ['2.15', '7', '1.0.3', '01', '1.05', '']
  expect(texts.map(appVersion)).toEqual(['2.15', '7', ...Array(4).fill('unknown')])
  // `Array(3)` spreads into three `undefined`, one for each refused build number.
  expect([appDist(42), appDist(0), appDist(3.5), appDist(null)]).toEqual(['42', ...Array(3)])
})
