import type { View } from 'react-native'

/** Scrolls to a view as far as it takes; one in sight stays where it is. */
export function scrollIntoSight(view: View): void {
  if (view instanceof HTMLElement) view.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

/** Makes room above a phone's keyboard; browsers see to that by themselves. */
export function scrollToTop(_view: View): void {}
