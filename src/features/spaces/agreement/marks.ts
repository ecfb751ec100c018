import type { CivilDay } from '@/core'
import type { AgreementPromptKind } from '@/data/contributions/agreementPrompt'
import { localOwner, ownerId } from '@/data/owner/owner'
import type { SpaceMemberRecord } from '@/data/schema/records'
import { ownerNotes } from '@/platform/ownerNotes'
import { createStore } from '@/platform/store'

// What the questions about monthly contributions remember of their user.

// ---- Spaces that the user has just made or joined ----------------------------------------------

/** By owner; each is read from the device once. */
const freshSpaces = new Map<string, Promise<Set<string>>>()

const freshKey = (owner: string): string => `kavro.agreement.fresh.${owner}`

function freshSpacesOf(owner: string): Promise<Set<string>> {
  const known = freshSpaces.get(owner) ?? ownerNotes.get(freshKey(owner)).then(readIds).catch(noIds)
  freshSpaces.set(owner, known)
  return known
}

const noIds = () => new Set<string>()

function readIds(stored: string | null): Set<string> {
  const ids: unknown = stored === null ? [] : JSON.parse(stored)
  return new Set(Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : [])
}

/** A space is fresh until its first question about money is answered. */
export async function isFreshSpace(spaceId: string): Promise<boolean> {
  const owner = localOwner.get()
  return owner !== null && (await freshSpacesOf(owner)).has(spaceId)
}

export const markFreshSpace = (spaceId: string): Promise<void> =>
  changeFreshSpaces((ids) => ids.add(spaceId))

export const forgetFreshSpace = (spaceId: string): Promise<void> =>
  changeFreshSpaces((ids) => ids.delete(spaceId))

async function changeFreshSpaces(change: (ids: Set<string>) => void): Promise<void> {
  const owner = localOwner.get()
  if (owner === null) return
  const ids = await freshSpacesOf(owner)
  change(ids)
  // A device that can't store it remembers it for this run.
  await ownerNotes.set(freshKey(owner), JSON.stringify([...ids])).catch(() => {})
}

// ---- Questions put off -------------------------------------------------------------------------

/** Until the app is started again; whoever leaves a space and comes back is a member anew. */
export const postponedQuestions = createStore<ReadonlySet<string>>(new Set())

type Membership = Pick<SpaceMemberRecord, 'id'>

const questionKey = ({ id }: Membership, kind: AgreementPromptKind): string => `${id}.${kind}`

export const isPostponed = (member: Membership, kind: AgreementPromptKind): boolean =>
  postponedQuestions.get().has(questionKey(member, kind))

export function postponeQuestions(member: Membership, ...kinds: AgreementPromptKind[]): void {
  const keys = kinds.map((kind) => questionKey(member, kind))
  postponedQuestions.set(new Set([...postponedQuestions.get(), ...keys]))
}

// ---- Cards of a new month ----------------------------------------------------------------------

/** Those closed in this run; the device knows the older ones too. */
export const closedCards = createStore<ReadonlySet<string>>(new Set())

const cardKey = (spaceId: string, month: CivilDay): string =>
  `kavro.agreement.card.${ownerId()}.${spaceId}.${month}`

export async function isCardClosed(spaceId: string, month: CivilDay): Promise<boolean> {
  const key = cardKey(spaceId, month)
  return closedCards.get().has(key) || (await ownerNotes.get(key).catch(() => null)) !== null
}

/** For the rest of the month. */
export function closeCard(spaceId: string, month: CivilDay): void {
  const key = cardKey(spaceId, month)
  closedCards.set(new Set([...closedCards.get(), key]))
  ownerNotes.set(key, '1').catch(() => {})
}
