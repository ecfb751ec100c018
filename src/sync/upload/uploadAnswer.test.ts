import { expect, test } from 'vitest'
import type { CrudEntryDto } from '@/core'
import { deterministicId } from '@/data/owner/ids'
import { randomUuid } from '@/platform/random'
import { refusalsIn } from './uploadAnswer'

test('a contribution whose upload was not answered is no loss once it was changed elsewhere', async () => {
  const ofItsOwn = randomUuid()
  const confirmed = await deterministicId(['a due day, which another device has confirmed too'])
  const refused = [
    [ofItsOwn, 'first half: stale'],
    [ofItsOwn, 'first half: 23503'],
    [confirmed, 'first half: stale'],
  ] as const
  const table = 'transactions'
  const sent = refused.map(([id]): CrudEntryDto => ({ op: 'put', table, id, data: {} }))
  const rejected = refused.map(([id, message], index) => {
    return { index, table, id, code: 'contribution_pair', message }
  })
  const told = refusalsIn(sent, { rejected, skipped: [] }, new Date())
  expect(told.map(({ rowId, message }) => [rowId, message])).toEqual(refused.slice(1))
})
