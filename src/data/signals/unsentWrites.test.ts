/*
 * Checks that lost writes are remembered by space, and that taking a note also removes it.
 */
import { expect, test } from 'vitest'
import { createMemoryKv } from '@/platform/localKv'
import { noteSpaceUnsent, takeSpaceUnsent } from './unsentWrites'

test('a space with lost writes is told of once', async () => {
  const kv = createMemoryKv()
  const missed = [
    { table: 'accounts', id: 'a', data: { space_id: 'named' } },
    { table: 'accounts', id: 'b', data: { name: 'x' } },
    { table: 'accounts', id: 'personal', data: null },
    { table: 'quick_queries', id: 'b', data: { space_id: 'ignored' } },
  ]
  // Row 'a' names its space itself, row 'b' has it looked up, and 'personal' has none, so it
  // leaves no note.
  await noteSpaceUnsent(missed, async (_, id) => (id === 'b' ? 'stored' : null), kv)
  expect(await takeSpaceUnsent('named', kv)).toBe(true)
  expect(await takeSpaceUnsent('named', kv)).toBe(false)
  expect(await takeSpaceUnsent('stored', kv)).toBe(true)
  expect(await takeSpaceUnsent('ignored', kv)).toBe(false)
})
