import { backFrom, open, replaceWith } from './moves'

export const openSpace = () => open('/space')
export const closeSpace = () => backFrom('/space')
export const openCreateSpace = () => open('/space/new')
export const openJoinSpace = () => open('/space/join')
// From what has served its turn: no way back leads there.
export const goToSpace = () => replaceWith('/space')
export const goToJoinSpace = () => replaceWith('/space/join')
export const openContribute = () => open('/space/contribute')

/** Where both halves of a contribution are; their ids are made from the pair and its author. */
export const contributionPath = (pairId: string, authorId: string) =>
  `/space/contribution/${pairId}?author=${authorId}`
export const openContribution = (pairId: string, authorId: string) =>
  open(contributionPath(pairId, authorId))
