import { createContext, type ReactNode, use, useCallback, useState } from 'react'
import { LayerSlot } from './layerTurn'

// A sheet belongs to its screen: the card that has opened it may go, or find another place, while
// the user still types.

type DrawSheet = (close: () => void) => ReactNode

const OpenSheetContext = createContext<(draw: DrawSheet) => void>(() => {})

/** Opens a sheet that stays for as long as the screen does, or until it is closed. */
export const useScreenSheet = () => use(OpenSheetContext)

/** Holds the sheet that a part of a screen has opened. */
export function ScreenSheet({ children }: { children: ReactNode }) {
  const [draw, setDraw] = useState<DrawSheet | null>(null)
  const open = useCallback((next: DrawSheet) => setDraw(() => next), [])
  return (
    <OpenSheetContext value={open}>
      {children}
      <LayerSlot>{draw?.(() => setDraw(null))}</LayerSlot>
    </OpenSheetContext>
  )
}
