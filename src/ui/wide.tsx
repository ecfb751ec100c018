import { createContext, type ReactNode, useContext } from 'react'

const DenseContext = createContext(false)

/** Sets or lifts the dense sizes of the wide web layout for everything below. */
export function WebDense({ on, children }: { on: boolean; children: ReactNode }) {
  return <DenseContext value={on}>{children}</DenseContext>
}

/** Whether controls here take their dense size. */
export function useWebDense(): boolean {
  return useContext(DenseContext)
}
