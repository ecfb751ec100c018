import { Fragment, type ReactNode, useSyncExternalStore } from 'react'
import { getSession, subscribeSession } from '@/services'

const userId = () => getSession()?.userId

/** Starts its content anew for another user: a screen may outlast the session that it was opened in. */
export function OfOneUser({ children }: { children: ReactNode }) {
  return (
    <Fragment key={useSyncExternalStore(subscribeSession, userId, userId)}>{children}</Fragment>
  )
}
