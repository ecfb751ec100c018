import { expect, it } from 'vitest'
import { queuedEditBlocksPosting } from './queuedEdits'

const entry = (op: string, columns?: string[], fields: object = {}): string => {
  const data = columns && Object.fromEntries(columns.map((column) => [column, 1]))
  return JSON.stringify({ op, type: 'recurring_transactions', id: 'rent', data, ...fields })
}
const cursorMove = entry('PATCH', ['next_date', 'updated_at'])
const newTerms = entry('PATCH', ['amount', 'currency', 'updated_at'])

it.each([
  ['nothing', [], false],
  ['its own steps', [cursorMove, cursorMove], false],
  ['an edit', [cursorMove, entry('PATCH', ['note', 'updated_at'])], true],
  ['another amount', [newTerms], true],
  ['its creation', [entry('PUT', ['amount'])], true],
  ['its deletion', [entry('DELETE')], true],
  ['a creation elsewhere', [entry('PUT', [], { id: 'salary' })], false],
  ['what can not be read', ['{'], true],
])('a template with %s in the queue', (_, entries, blocks) => {
  const posting = { templateId: 'rent', agreement: false }
  expect(queuedEditBlocksPosting(entries, posting)).toBe(blocks)
})

it('lets an agreement follow its terms', () => {
  const posting = { templateId: 'rent', agreement: true }
  expect(queuedEditBlocksPosting([cursorMove, newTerms], posting)).toBe(false)
  expect(queuedEditBlocksPosting([entry('PATCH', ['account_id'])], posting)).toBe(true)
})
