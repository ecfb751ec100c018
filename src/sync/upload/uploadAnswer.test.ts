import { expect, test } from 'vitest'
import type { CrudEntryDto } from '@/core'
import { deterministicId } from '@/data/owner/ids'
import { randomUuid } from '@/platform/random'
import { refusalsIn } from './uploadAnswer'

test('a contribution whose upload was not answered is no loss once it was changed elsewhere', async () => {
  const ofItsOwn = randomUuid()
  const confirmed = await deterministicId(['a due day, which another device has confirmed too'])
  const refused = [
    [ofItsOwn, 'first half: stale', 'put'],
    [ofItsOwn, 'first half: 23503', 'put'],
    [ofItsOwn, 'first half: stale', 'patch'],
    [confirmed, 'first half: stale', 'put'],
  ] as const
  const table = 'transactions'
  const sent = refused.map(([id, , op]): CrudEntryDto => ({ op, table, id, data: {} }))
  const rejected = refused.map(([id, message], index) => {
    return { index, table, id, code: 'contribution_pair', message }
  })
  const told = refusalsIn(sent, { rejected, skipped: [] }, new Date())
  expect(told.map(({ rowId, message, op }) => [rowId, message, op])).toEqual(refused.slice(1))
})
