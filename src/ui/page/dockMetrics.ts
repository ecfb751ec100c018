import { createStore, useStore } from '@/platform/store'

// What the bars at the bottom of the screen tell one another, so that none covers another and
// content can scroll clear of them. All are 0 while there is nothing to keep clear of.

function measurement(): readonly [set: (length: number) => void, use: () => number] {
  const store = createStore(0)
  return [store.set, () => useStore(store)]
}

/** How far the top of the status dock lies above the bottom safe-area edge. */
export const [setDockPanelLift, useDockPanelLift] = measurement()

/** The room that scrolling content leaves at its end for the status dock. */
export const [setDockContentReserve, useDockContentReserve] = measurement()

/** The top edge, from the bottom, of an open bottom panel that keeps a fixed place. */
export const [setDockPanelTop, useDockPanelTop] = measurement()

/** The height of the status dock while it rests on the tab bar. */
export const [setTabDockHeight, useTabDockHeight] = measurement()

/** The tab bar's own height, without the safe area; 0 until it has been measured. */
export const [setNavBarHeight, useNavBarHeight] = measurement()
