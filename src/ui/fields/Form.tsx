import type { ReactNode } from 'react'

/** Ties fields together for the browser's password managers; a phone looks at the screen. */
export function Form({ children }: { children: ReactNode; onSubmit: () => unknown }) {
  return children
}
