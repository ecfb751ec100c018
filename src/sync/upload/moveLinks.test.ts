import { expect, test } from 'vitest'
import { moveMarks } from './moveLinks'

test('the halves of a move are marked only when one transaction wrote both', () => {
  const entry = (op: string, id: string, transactionId?: number, table = 'transactions') => ({
    op,
    table,
    id,
    transactionId,
  })
  const put = entry('PUT', 'new', 1)
  const deletion = entry('PATCH', 'old', 1)
  const laterEdit = entry('PATCH', 'old', 2)
  const loosePut = entry('PUT', 'new2')
  const looseEdit = entry('PATCH', 'old2')
  const entries = [
    deletion,
    laterEdit,
    put,
    loosePut,
    looseEdit,
    entry('PUT', 'new', 1, 'accounts'),
  ]
  const links = new Map([
    ['new', 'old'],
    ['new2', 'old2'],
  ])
  expect(moveMarks(entries, links)).toEqual(
    new Map([
      [put, { role: 'new', pair: 'old' }],
      [deletion, { role: 'old', pair: 'new' }],
      [loosePut, { role: 'new', pair: 'old2' }],
    ]),
  )
})
