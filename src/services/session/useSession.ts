import { useSyncExternalStore } from 'react'
import { getSession, subscribeSession } from './session'

/** The session of whoever is signed in, in a component that redraws when it changes. */
export const useSession = () => useSyncExternalStore(subscribeSession, getSession, getSession)
