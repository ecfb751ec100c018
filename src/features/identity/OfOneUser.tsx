import { Fragment, type ReactNode } from 'react'
import { useStore } from '@/platform/store'
import { currentSession } from '@/services'

/** Starts its content anew for another user: a screen may outlast the session that it was opened in. */
export function OfOneUser({ children }: { children: ReactNode }) {
  return <Fragment key={useStore(currentSession)?.userId}>{children}</Fragment>
}
