import { expect, test } from 'vitest'
import { panelBottom, panelContentMaxHeight } from './panelPlace'

test.each([
  [0, 400],
  [300, 340],
  [600, 96],
])('above a keyboard of %i the content may be %i high', (keyboard, height) =>
  expect(panelContentMaxHeight(800, keyboard)).toBe(height),
)

test('a panel clears the status dock and the keyboard, in its fixed place the keyboard alone', () => {
  expect([panelBottom(false, 56, 0), panelBottom(false, 56, 300)]).toEqual([56, 300])
  expect([panelBottom(true, 56, 0), panelBottom(true, 56, 300)]).toEqual([0, 300])
})
