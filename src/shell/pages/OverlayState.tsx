import type { ComponentProps, ReactNode } from 'react'
import { NotFoundState, QueryState } from '@/ui'
import { OverlayScreenHeader, overlayHeaderShown } from './overlays'

/** What stands in for the content of an overlay screen, which can be closed all the same. */
export function InOverlay({ children }: { children: ReactNode }) {
  return (
    <>
      {!overlayHeaderShown && <OverlayScreenHeader variant="close" />}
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
