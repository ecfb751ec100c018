import { createStore } from '@/platform/store'
import { forgetOnSignOut } from '../forgetOnSignOut'
import { followJoinLinks, keepLink, keptLink } from './incomingLinks'
import type { JoinLink } from './joinLink'

/** The join link that the user came by, until they have joined, turned away or signed out. */
export const pendingJoin = createStore<JoinLink | null>(keptLink())
pendingJoin.subscribe(() => keepLink(pendingJoin.get()))

followJoinLinks(pendingJoin.set)

forgetOnSignOut(() => pendingJoin.set(null))
