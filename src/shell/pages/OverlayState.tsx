import type { ComponentProps, ReactNode } from 'react'
import { NotFoundState, QueryState } from '@/ui'
import { OverlayScreenHeader, type OverlayVariant, overlayHeaderShown } from './overlays'

/** The frame of an overlay screen that has no other: whatever it shows, it can be left. */
export function InOverlay({
  variant = 'close',
  children,
}: {
  variant?: OverlayVariant
  children: ReactNode
}) {
  return (
    <>
      {!overlayHeaderShown && <OverlayScreenHeader variant={variant} />}
      {children}
    </>
  )
}

/** An overlay screen while its data is not ready. */
export const OverlayState = (props: ComponentProps<typeof QueryState>) => (
  <InOverlay>
    <QueryState {...props} />
  </InOverlay>
)

/** An overlay screen whose record is gone. */
export const OverlayGone = () => (
  <InOverlay>
    <NotFoundState />
  </InOverlay>
)
