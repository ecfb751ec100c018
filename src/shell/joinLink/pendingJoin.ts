import { createStore } from '@/platform/store'
import { isAuthenticated, subscribeSession } from '@/services'
import { followJoinLinks, keepLink, keptLink } from './incomingLinks'
import { JOIN_ROUTE, type JoinLink } from './joinLink'

/** The join link that the user came by, until they have joined, turned away or signed out. */
export const pendingJoin = createStore<JoinLink | null>(keptLink())
pendingJoin.subscribe(() => keepLink(pendingJoin.get()))

followJoinLinks(pendingJoin.set)

let signedIn = isAuthenticated()
subscribeSession((session) => {
  if (signedIn && !session) pendingJoin.set(null)
  signedIn = session !== null
})

/** Where the app goes on after a sign-in that loads a new page. */
export const pathAfterSignIn = (): string => (pendingJoin.get() ? JOIN_ROUTE : '/')
