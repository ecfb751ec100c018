import { afterEach, beforeEach, expect, test } from 'vitest'
import { powerSync } from '@/data/database'
import {
  CRUD_CAPABILITIES,
  PRE_AGREEMENT_CAPABILITIES,
  PRE_RECURRING_CURRENCY_CAPABILITIES,
} from '@/services'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import {
  crudCapabilitiesFor,
  cutAtWriterBoundary,
  takeBatch,
  toCrudEntryDto,
  type UploadEntry,
} from './uploadBatch'

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(() => data.close())

/** Queues an entry for each of these local transactions. */
const queue = (transactions: (number | null)[]) =>
  powerSync.execute(
    `INSERT INTO ps_crud (tx_id, data)
     SELECT value, '{"op":"PUT","type":"accounts","id":"a"}' FROM json_each(?)`,
    [JSON.stringify(transactions)],
  )

/** As many entries of each transaction. */
const spans = (...lengths: number[]): number[] =>
  lengths.flatMap((length, id) => Array<number>(length).fill(id))

test.each([
  ['ends before a transaction that it would cut', spans(489, 21, 90), 489],
  ['may end with a transaction', spans(400, 100, 100), 500],
  ['cuts the one transaction that is too long for it', spans(700), 500],
  ['holds all of a short queue', spans(500), 500],
  ['takes entries of no transaction as they come', Array<null>(600).fill(null), 500],
])('a batch %s', async (_, transactions, length) => {
  await queue(transactions)
  const batch = await takeBatch(powerSync, 500)
  expect(batch?.crud).toHaveLength(length)
  await batch?.complete()
  expect(await data.queue()).toHaveLength(transactions.length - length)
})

test('a batch holds the entries of one version of the app', async () => {
  await queue(spans(4))
  await powerSync.execute(
    `UPDATE ps_crud SET data = json_set(data, '$.metadata', '{"writer_rev":1}')
     WHERE id < (SELECT max(id) - 1 FROM ps_crud)`,
  )
  const batch = cutAtWriterBoundary(powerSync, await takeBatch(powerSync, 500))
  expect(batch?.crud).toHaveLength(2)
})

const entry = (fields: Partial<UploadEntry> = {}): UploadEntry => ({
  clientId: 1,
  op: 'PUT',
  table: 'accounts',
  id: 'a',
  ...fields,
})

test.each([
  [[0, 2], PRE_RECURRING_CURRENCY_CAPABILITIES],
  [[1], PRE_AGREEMENT_CAPABILITIES],
  [[2, 3], CRUD_CAPABILITIES],
  [[], CRUD_CAPABILITIES],
])('repeats written by revisions %j are sent as understanding "%s"', (revisions, capabilities) => {
  const repeats = revisions.map((writer_rev) =>
    entry({ table: 'recurring_transactions', metadata: JSON.stringify({ writer_rev }) }),
  )
  expect(crudCapabilitiesFor([entry(), ...repeats])).toBe(capabilities)
})

test('an entry goes out in the form of the service, or not at all', () => {
  const stamped = entry({ opData: { name: 'x' }, metadata: '{"personal_epoch":2}' })
  const sent = { op: 'put', table: 'accounts', id: 'a', data: { name: 'x' }, personal_epoch: 2 }
  expect(toCrudEntryDto(stamped, 7)).toEqual(sent)
  const move = { role: 'new', pair: 'b' } as const
  expect(toCrudEntryDto(entry({ op: 'Patch' }), 7, move)).toEqual({
    ...sent,
    op: 'patch',
    data: {},
    personal_epoch: 7,
    move,
  })
  const deletion = toCrudEntryDto(entry({ op: 'DELETE', opData: {} }))
  expect(deletion).toEqual({ op: 'delete', table: 'accounts', id: 'a', data: null })

  expect(() => toCrudEntryDto(entry({ table: 'spaces' }))).toThrow(
    'validation (400): таблица spaces не записывается батчем',
  )
  expect(() => toCrudEntryDto(entry({ op: 'MERGE' }))).toThrow('неизвестная операция')
})
