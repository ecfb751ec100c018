import type { View } from 'react-native'

/** Scrolls to a view as far as it takes; one in sight stays where it is. */
export function scrollIntoSight(view: View): void {
  if (view instanceof HTMLElement) view.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

/** Scrolls until a view stands at the upper edge, or as far as there is content. */
export function scrollToTop(view: View): void {
  if (view instanceof HTMLElement) view.scrollIntoView({ block: 'start', inline: 'nearest' })
}
