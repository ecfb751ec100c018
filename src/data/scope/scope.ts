import type { Kv } from '@/platform/kv'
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
  const stored = parseRecord(await kv.get(STORAGE_KEY))
  if (stored?.ownerId !== ownerId) return { scope: PERSONAL_SCOPE, spaceName: null }
  const spaceId = spaceIdIn(stored.scope)
  if (!spaceId) return { scope: PERSONAL_SCOPE, spaceName: null }
  const { spaceName } = stored
  return {
    scope: { kind: 'space', spaceId },
    spaceName: typeof spaceName === 'string' ? spaceName : null,
  }
}

function spaceIdIn(scope: unknown): string | null {
  if (!isRecord(scope) || scope.kind !== 'space') return null
  return typeof scope.spaceId === 'string' ? scope.spaceId : null
}

function parseRecord(text: string | null): Record<string, unknown> | null {
  if (text === null) return null
  try {
    const value: unknown = JSON.parse(text)
    return isRecord(value) ? value : null
  } catch {
    return null
  }
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null
