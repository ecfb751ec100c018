import { fieldOf } from '@/core'
import type { Kv } from '@/platform/kv'
import { readJson } from '@/platform/readJson'
import { createStore } from '@/platform/store'
import { localOwner } from '../owner/owner'

/** Whose data a screen shows or a write touches: the owner's own, or that of a shared space. */
export type Scope =
  { readonly kind: 'personal' } | { readonly kind: 'space'; readonly spaceId: string }

export const PERSONAL_SCOPE: Scope = Object.freeze({ kind: 'personal' })

/** The part that a scope plays in deterministic ids. */
export const scopeKey = (scope: Scope, userId: string): string =>
  scope.kind === 'space' ? scope.spaceId : userId

export const sameScope = (a: Scope, b: Scope): boolean =>
  a.kind === 'space' ? b.kind === 'space' && a.spaceId === b.spaceId : b.kind === 'personal'

/** The scope that the screens show now. */
export const activeScope = createStore<Scope>(PERSONAL_SCOPE, sameScope)

// A new owner starts with their own data.
localOwner.subscribe(() => activeScope.set(PERSONAL_SCOPE))

/** The device remembers one choice, and for whom it was made. */
const STORAGE_KEY = 'kavro.scope.active'

type RememberedScope = { scope: Scope; spaceName: string | null }

export function saveActiveScope(
  kv: Kv,
  ownerId: string,
  scope: Scope,
  spaceName: string | null = null,
): Promise<void> {
  const name = scope.kind === 'space' ? spaceName : null
  return kv.set(STORAGE_KEY, JSON.stringify({ ownerId, scope, spaceName: name }))
}

/** The owner's remembered scope; another owner's, or an unreadable one, counts as none. */
export async function loadActiveScopeRecord(kv: Kv, ownerId: string): Promise<RememberedScope> {
  const stored = readJson(await kv.get(STORAGE_KEY))
  const scope = fieldOf(stored, 'scope')
  const spaceId = fieldOf(scope, 'spaceId')
  const isTheirs = fieldOf(stored, 'ownerId') === ownerId && fieldOf(scope, 'kind') === 'space'
  if (!isTheirs || typeof spaceId !== 'string' || spaceId === '') {
    return { scope: PERSONAL_SCOPE, spaceName: null }
  }
  const spaceName = fieldOf(stored, 'spaceName')
  return {
    scope: { kind: 'space', spaceId },
    spaceName: typeof spaceName === 'string' ? spaceName : null,
  }
}
