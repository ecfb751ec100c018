import { expect, test } from 'vitest'
import { contentReserve, dockOverPanel, dockPlacement, panelLift } from './dockPlacement'

const phone = { wide: false, insetBottom: 20, windowWidth: 390, navHeight: 70 }
const desktop = { wide: true, insetBottom: 0, windowWidth: 1440, navHeight: 0 }
const DOCK = 40

test.for([
  ['on the tab bar', { ...phone, onTabs: true }, { bottom: 91, lift: 111, reserve: 41 }],
  // An unmeasured tab bar is taken to be 68 high.
  ['on a new tab bar', { ...phone, navHeight: 0, onTabs: true }, { bottom: 89, reserve: 41 }],
  ['on the safe area', { ...phone, onTabs: false }, { bottom: 20, lift: 40, reserve: 40 }],
  [
    'over the tabs of a wide window',
    { ...desktop, onTabs: true },
    { bottom: 16, left: 192, width: 1232, lift: 56, reserve: 56 },
  ],
  [
    'over a form beside the side navigation',
    { ...desktop, onTabs: false, stackNav: true },
    { left: 176 + (1264 - 640) / 2 + 16, width: 608 },
  ],
  [
    'over a page of its own',
    { ...desktop, onTabs: false, stackColumn: 1280 },
    { left: 96, width: 1248 },
  ],
] as const)('the dock stands %s', ([, around, expected]) => {
  const placement = dockPlacement(around)
  const lift = panelLift(placement, DOCK, around.insetBottom)
  const reserve = contentReserve(around, placement, DOCK)
  expect({ ...placement, lift, reserve }).toMatchObject(expected)

  expect(panelLift(placement, 0, around.insetBottom)).toBe(0)
  expect(contentReserve(around, placement, 0)).toBe(0)
})

test('an open panel raises the dock, and never lowers it', () => {
  const onTabs = dockPlacement({ ...phone, onTabs: true })
  expect(dockOverPanel(onTabs, 300, 20).bottom).toBe(320)
  expect(dockOverPanel(onTabs, 30, 20)).toEqual(onTabs)
  const card = dockPlacement({ ...desktop, onTabs: false })
  expect(dockOverPanel(card, 300, 0).bottom).toBe(316)
  expect(dockOverPanel(card, 0, 0)).toEqual(card)
})
