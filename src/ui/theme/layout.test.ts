import { expect, test } from 'vitest'
import { floatShadow } from '../layers/shadow'
import { keyboardInsetFromEvent, revealScrollY } from '../page/keyboardFrame'
import { stackLayout } from './wide'

test.each([
  [{ endCoordinates: { height: 300.6 } }, 'android', 24, 301],
  [{ endCoordinates: { height: 336 } }, 'ios', 34, 302],
  [{ endCoordinates: { height: 20 } }, 'ios', 34, 0],
  [{}, 'android', 24, 0],
] as const)('keyboard %j on %s over %i gives %i', (event, platform, bottom, inset) => {
  expect(keyboardInsetFromEvent(event, platform, bottom)).toBe(inset)
})

test.each([
  ['a field under the keyboard rises above it', 0, 500, 480, 36],
  ['a field in view stays', 100, 500, 480, null],
  ['a field above the view stays', 600, 500, 100, null],
  ['an unmeasured page stays', 0, 0, 480, null],
])('%s', (_what, scrollY, visible, top, expected) => {
  expect(revealScrollY(scrollY, visible, top, 40, 16)).toBe(expected)
})

test('the shadow falls the way it is told', () => {
  expect(floatShadow('rgba(0,0,0,0.5)', 'up')).toBe('0px -8px 24px rgba(0,0,0,0.5)')
  expect(floatShadow('black', 'down')).toBe('0px 8px 24px black')
})

test('wide stack routes stand centred beside the navigation of their tab', () => {
  const form = { tab: 'more', width: 'form' } as const
  const layout = { wide: true, top: 'account', route: form, windowWidth: 1440 }
  expect(stackLayout(layout)).toEqual({ on: true, navTab: 'more', pad: 312 })
  expect(stackLayout({ ...layout, route: { tab: null, width: 'content' } })).toEqual({
    on: true,
    navTab: null,
    pad: 80,
  })
  expect(stackLayout({ ...layout, top: '(tabs)' })).toMatchObject({ on: false, navTab: null })
  expect(stackLayout({ ...layout, wide: false })).toMatchObject({ on: false, navTab: null })
})
