/*
 * Checks how the chosen scope is saved, loaded and announced. The storage tests each use a fresh
 * in-memory store, while the listener test works on the module-wide active scope and leaves it set
 * to the space.
 */
import { expect, test, vi } from 'vitest'
import { createMemoryKv } from '@/platform/localKv'
import {
  activeScope,
  loadActiveScopeRecord,
  PERSONAL_SCOPE,
  type Scope,
  saveActiveScope,
} from './scope'

const space: Scope = { kind: 'space', spaceId: 's' }

test('the chosen scope is remembered for its owner alone', async () => {
  const kv = createMemoryKv()
  await saveActiveScope(kv, 'ann', space, 'Home')
  expect(await loadActiveScopeRecord(kv, 'ann')).toEqual({ scope: space, spaceName: 'Home' })
  expect((await loadActiveScopeRecord(kv, 'ben')).scope).toBe(PERSONAL_SCOPE)
  // The name passed here is dropped: a personal scope is written with a null name.
  await saveActiveScope(kv, 'ann', PERSONAL_SCOPE, 'Home')
  expect(await kv.get('kavro.scope.active')).toBe(
    '{"ownerId":"ann","scope":{"kind":"personal"},"spaceName":null}',
  )
})

test.each([
  'no json',
  'null',
  '{"ownerId":"ann"}',
  '{"ownerId":"ann","scope":{"kind":"space","spaceId":""}}',
])('an unreadable record %s means the personal scope', async (stored) => {
  const kv = createMemoryKv()
  await kv.set('kavro.scope.active', stored)
  expect((await loadActiveScopeRecord(kv, 'ann')).scope).toBe(PERSONAL_SCOPE)
})

test('listeners hear only of another scope', () => {
  const heard = vi.fn()
  const unsubscribe = activeScope.subscribe(heard)
  activeScope.set({ kind: 'personal' })
  activeScope.set(space)
  // A copy with the same space id counts as the same scope, so of the three sets only the one from
  // personal to space is heard.
  activeScope.set({ ...space })
  unsubscribe()
  expect(heard).toHaveBeenCalledTimes(1)
})
