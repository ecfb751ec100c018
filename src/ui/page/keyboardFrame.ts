import type { PlatformName } from '@/platform/device'

/** The part of a keyboard event that tells its height. */
export interface KeyboardFrame {
  readonly endCoordinates?: { readonly height: number } | undefined
}

/** How far the keyboard reaches above the bottom safe-area edge. */
export function keyboardInsetFromEvent(
  event: KeyboardFrame,
  platform: PlatformName,
  bottomInset: number,
): number {
  const height = event.endCoordinates?.height ?? 0
  // Only iOS counts the safe area into the keyboard's own height.
  return Math.max(0, Math.round(platform === 'ios' ? height - bottomInset : height))
}

/** The scroll offset that brings a field's lower edge into view; null when it is there already. */
export function revealScrollY(
  scrollY: number,
  visibleHeight: number,
  targetTop: number,
  targetHeight: number,
  gap: number,
): number | null {
  const reach = targetTop + targetHeight + gap
  if (visibleHeight <= 0 || reach <= scrollY + visibleHeight) return null
  return Math.round(reach - visibleHeight)
}
