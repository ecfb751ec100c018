import { useState } from 'react'
import { scopeOfRow } from '@/data/access/rules'
import { mySpaceQuery } from '@/data/access/spaces'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { SpaceRecord } from '@/data/schema/records'
import { activeScope, PERSONAL_SCOPE, type Scope, sameScope } from '@/data/scope/scope'
import { isMovable } from '@/sync'
import type { Subject } from './entry'

/** The budget that a form reads from and writes to. */
export type FormScope = {
  scope: Scope
  /** The user's shared budget. */
  space: SpaceRecord | null
  /** The user may choose between their own budget and the shared one. */
  switchable: boolean
  /** Saving will take the edited transaction out of its budget. */
  moved: boolean
  /** The form may pick an account of the scope by itself. */
  picksAccount: boolean
}

/** `chosen` is null until the user has switched; `space` is undefined while it isn't known. */
function formScopeOf(
  subject: Subject,
  chosen: Scope | null,
  active: Scope,
  space: SpaceRecord | null | undefined,
): FormScope {
  if (subject.kind === 'occurrence') {
    const scope = scopeOfRow(subject.template)
    return { scope, space: space ?? null, switchable: false, moved: false, picksAccount: false }
  }
  const own = subject.kind === 'edit' ? scopeOfRow(subject.row) : null
  const wanted = chosen ?? own ?? active
  const left = wanted.kind === 'space' && space !== undefined && space?.id !== wanted.spaceId
  const scope = left ? (own ?? PERSONAL_SCOPE) : wanted
  return {
    scope,
    space: space ?? null,
    switchable: Boolean(space) && (subject.kind === 'new' || isMovable(subject.row)),
    moved: own !== null && !sameScope(scope, own),
    picksAccount: subject.kind === 'new' || chosen !== null,
  }
}

export function useFormScope(subject: Subject): FormScope & { choose: (scope: Scope) => void } {
  const spaces = useScopedQuery(mySpaceQuery)
  const [active] = useState(activeScope.get)
  const [chosen, choose] = useState<Scope | null>(null)
  const space = spaces.status === 'ready' ? (spaces.value[0] ?? null) : undefined
  return { ...formScopeOf(subject, chosen, active, space), choose }
}
