import type { SpaceRecord } from '@/data/schema/records'
import { createStore } from '@/platform/store'

/** How long a new membership may take to arrive before the user hears of trouble. */
export const MEMBERSHIP_WAIT_MS = 15_000

/** "member": the user is in a space already, and can't be in another. */
type MembershipWaitState = 'idle' | 'member' | 'waiting' | 'failed' | 'entered'

/**
 * After the service has let a user into a space, its rows come by sync; `enter` is called once they
 * are here. A space that arrives when nobody waits for one is entered too: the service's answer may
 * have been lost.
 */
export function createMembershipWait(enter: (space: SpaceRecord) => Promise<void>) {
  const state = createStore<MembershipWaitState>('idle')
  let awaited: string | null = null
  /** The user's space when first looked at, null for none. */
  let first: string | null | undefined
  let space: SpaceRecord | null = null
  /** The space given to `enter` last. */
  let entered: SpaceRecord | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  const fail = () => state.set('failed')

  function enterArrived(): void {
    if (!space || (awaited === null ? space.id === first : space.id !== awaited)) return
    // Once is enough, unless it failed and the space has changed since.
    if (entered?.id === space.id && (state.get() !== 'failed' || entered === space)) return
    clearTimeout(timer)
    awaited = space.id
    entered = space
    state.set('waiting')
    enter(space).then(() => state.set('entered'), fail)
  }

  return {
    state,
    /** Waits for a space, or tries again with the last one. */
    start(spaceId = awaited): void {
      // It may have come before the service's answer.
      if (entered?.id === spaceId && state.get() !== 'failed') return
      awaited = spaceId
      entered = null
      state.set('waiting')
      clearTimeout(timer)
      timer = setTimeout(fail, MEMBERSHIP_WAIT_MS)
      enterArrived()
    },
    /** Tells which space the user has now. */
    see(found: SpaceRecord | null): void {
      space = found
      if (first === undefined) first = found?.id ?? null
      enterArrived()
      // They may have left it since.
      const now = state.get()
      if (now === 'idle' || now === 'member') state.set(found ? 'member' : 'idle')
    },
    stop: () => clearTimeout(timer),
  }
}
