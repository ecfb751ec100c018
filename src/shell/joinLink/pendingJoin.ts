import { createTabStore } from '@/platform/tabStore'
import { forgetOnSignOut } from '../forgetOnSignOut'
import { followJoinLinks, readLaunchLink } from './incomingLinks'
import { type JoinLink, joinLinkOf, readJoinLink } from './joinLink'

/** The join link that the user came by, until they have joined, turned away or signed out. */
export const pendingJoin = createTabStore<JoinLink>('kavro.join.link', readJoinLink, (link) =>
  link.kind === 'code' ? joinLinkOf(link.code) : null,
)

followJoinLinks(pendingJoin.set)

/** For each new window of the app. */
export const takeLaunchLink = (): void => readLaunchLink(pendingJoin.set)

forgetOnSignOut(() => pendingJoin.set(null))
