import { Fragment, type ReactNode } from 'react'
import { useSession } from '@/services'

/** Starts its content anew for another user: a screen may outlast the session that it was opened in. */
export function OfOneUser({ children }: { children: ReactNode }) {
  return <Fragment key={useSession()?.userId}>{children}</Fragment>
}
