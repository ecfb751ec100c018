import { useRef } from 'react'
import { useStore } from '@/platform/store'
import { localOwner } from '../owner/owner'
import type { Load, Ready } from './load'

/** What a screen had before, and whose it was. */
type Former<Value> = { owner: string | null; load: Ready<Value> }

/** What was there before, while something else is read in its place; never another owner's. */
export function heldLoad<Value>(
  former: Former<Value> | null,
  load: Load<Value>,
  owner: string | null,
): Load<Value> {
  const holds = load.status === 'loading' && former?.owner === owner
  return holds ? { ...former.load, refreshing: true } : load
}

/** Keeps a screen from going blank when it asks for other rows than before. */
export function useHeld<Value>(load: Load<Value>): Load<Value> {
  const owner = useStore(localOwner)
  const former = useRef<Former<Value> | null>(null)
  if (load.status === 'ready') former.current = { owner, load }
  return heldLoad(former.current, load, owner)
}
