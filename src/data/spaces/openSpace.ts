import { errorText } from '@/platform/errorText'
import { ownerNotes } from '@/platform/ownerNotes'
import { createStore } from '@/platform/store'
import { hasLiveMembership, myLiveSpaceId } from '../access/rules'
import { mySpaceQuery } from '../access/spaces'
import { agreementCheckpoint } from '../contributions/agreementCheckpoint'
import { localOwner } from '../owner/owner'
import type { SpaceRecord } from '../schema/records'
import {
  activeScope,
  loadActiveScopeRecord,
  PERSONAL_SCOPE,
  type Scope,
  saveActiveScope,
} from '../scope/scope'
import { ensureSpaceAccount, seedSpaceIfEmpty } from '../seeding/seed'
import { takeSpaceUnsent } from '../signals/unsentWrites'

/** A space that the user had open, and has lost access to. */
export type ClosedSpace = {
  spaceId: string
  name: string | null
  /** Writes to it never reached the service. */
  unsent: boolean
}

export const closedSpace = createStore<ClosedSpace | null>(null)
/** The user's space as the start found it, for screens that have not read it themselves yet. */
export const spaceAtStart = createStore<SpaceRecord | null>(null)
/** The name of the active space, for the day when only the notice is left of it. */
let spaceName: string | null = null

// A new owner hears nothing of the former owner's spaces.
localOwner.subscribe(() => {
  spaceName = null
  closedSpace.set(null)
  spaceAtStart.set(null)
})

function activate(scope: Scope, name: string | null = null): void {
  spaceName = scope.kind === 'space' ? name : null
  activeScope.set(scope)
}

/** Shows another scope, and remembers it for the next start. */
export async function chooseScope(scope: Scope, name: string | null = null): Promise<void> {
  activate(scope, name)
  // Someone who was invited back has nothing to be told any more.
  const isBack = scope.kind === 'space' && scope.spaceId === closedSpace.get()?.spaceId
  if (scope.kind === 'personal' || isBack) closedSpace.set(null)
  const owner = localOwner.get()
  if (owner !== null) await saveActiveScope(ownerNotes, owner, scope, name)
  if (scope.kind === 'space') await prepareSpace(scope.spaceId)
}

/** Shows a space that the user has just made or joined. */
export async function enterSpace({ id, name }: { id: string; name: string }): Promise<void> {
  await seedSpaceIfEmpty(id)
  await prepareSpaceAccount(id)
  await chooseScope({ kind: 'space', spaceId: id }, name)
}

/** Goes back to what this owner had open last, unless they have lost access to it since. */
export async function restoreScopeOnBoot(): Promise<void> {
  const owner = localOwner.get()
  if (owner === null) return
  const { scope, spaceName: name } = await loadActiveScopeRecord(ownerNotes, owner)
  const isOpen = scope.kind === 'personal' || (await hasLiveMembership(scope.spaceId))
  // Someone else may have signed in meanwhile.
  if (localOwner.get() !== owner) return
  activate(isOpen ? scope : PERSONAL_SCOPE, name)
  if (scope.kind === 'space' && !isOpen) {
    await saveActiveScope(ownerNotes, owner, PERSONAL_SCOPE)
    announceClosed(scope.spaceId, name)
  }

  const [space] = await mySpaceQuery().execute()
  if (!space || localOwner.get() !== owner) return
  spaceAtStart.set(space)
  await prepareSpace(space.id)
}

/** Tells the user that the space on the screen is no longer theirs to see. */
export function markActiveSpaceClosed(): void {
  const scope = activeScope.get()
  if (scope.kind === 'space') announceClosed(scope.spaceId, spaceName)
}

function announceClosed(spaceId: string, name: string | null): void {
  if (closedSpace.get()?.spaceId === spaceId) return
  closedSpace.set({ spaceId, name, unsent: false })
  void takeSpaceUnsent(spaceId).then(
    (unsent) => {
      const notice = closedSpace.get()
      if (unsent && notice?.spaceId === spaceId) closedSpace.set({ ...notice, unsent })
    },
    () => {}, // The notice can do without.
  )
}

/** Gives a space, by default the owner's, its first categories if it has none; true if it did. */
export async function ensureSpaceDictionary(spaceId?: string): Promise<boolean> {
  const id = spaceId ?? (await myLiveSpaceId())
  return id === null ? false : seedSpaceIfEmpty(id)
}

/** What a space lacks is no reason not to show it, so failures are only logged. */
async function prepareSpace(spaceId: string): Promise<void> {
  try {
    await ensureSpaceDictionary(spaceId)
  } catch (error) {
    console.error(`[space] досев справочника не удался: ${errorText(error)}`)
  }
  await prepareSpaceAccount(spaceId)
}

async function prepareSpaceAccount(spaceId: string): Promise<void> {
  // Before the first download is through, the space may have an account that is yet to arrive.
  if (!agreementCheckpoint.get()) return
  try {
    await ensureSpaceAccount(spaceId)
  } catch (error) {
    console.error(`[space] общий счёт не заведён: ${errorText(error)}`)
  }
}
