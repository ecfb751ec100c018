import { backFrom, open } from './moves'

export const openSpace = () => open('/space')
export const closeSpace = () => backFrom('/space')
export const openCreateSpace = () => open('/space/new')
export const openJoinSpace = () => open('/space/join')
export const openContribute = () => open('/space/contribute')

/** Opens both halves of a contribution; their ids are made from the pair and its author. */
export const openContribution = (pairId: string, authorId: string) =>
  open(`/space/contribution/${pairId}?author=${authorId}`)
