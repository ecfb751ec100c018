import { expect, test } from 'vitest'
import { openTestData } from '../../../testing/data/fixture'
import { powerSync } from '../database'

test.each(['recurring_id', 'contribution_id'])(
  'finds transactions by their %s without going through all',
  async (column) => {
    const data = await openTestData()
    const [step] = await powerSync.getAll<{ detail: string }>(
      `EXPLAIN QUERY PLAN SELECT id FROM transactions WHERE ${column} = ? AND deleted_at IS NULL`,
      ['x'],
    )
    await data.close()
    expect(step?.detail).toMatch(/^SEARCH .* USING INDEX/)
  },
)
