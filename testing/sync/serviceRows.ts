import { expect } from 'vitest'
import { SYNCED_TABLES, type SyncedTable, WRITABLE_TABLES } from '@/core'
import { REFERENCES } from '../service/columns'
import type { Row } from '../service/rows'
import type { Service } from '../service/server'
import type { Device } from './openDevice'

/** The spaces that a user is a member of, as the service sees it. */
export const spacesOf = ({ control }: Service, userId: string): unknown[] =>
  control
    .rows({ table: 'space_members' })
    .filter(({ user_id, revoked_at }) => user_id === userId && revoked_at === null)
    .map(({ space_id }) => space_id)

/** Expects every row that another one names to be there. */
export function expectNamedRows({ control }: Service): void {
  const idsOf = (table: SyncedTable) => new Set(control.rows({ table }).map(({ id }) => id))
  for (const table of WRITABLE_TABLES) {
    for (const [column, target] of Object.entries(REFERENCES[table])) {
      const ids = idsOf(target)
      const isLost = (row: Row) => row[column] !== null && !ids.has(String(row[column]))
      expect(control.rows({ table }).filter(isLost), `${table} whose ${column} is gone`).toEqual([])
    }
  }
}

/** Expects a device to hold all that the service has for its user, and nothing else. */
export async function expectServiceRows(
  service: Service,
  device: Device,
  userId: string,
): Promise<void> {
  const contents = await device.run('contents')
  const spaces = spacesOf(service, userId)
  const isTheirs = (table: SyncedTable, row: Row): boolean => {
    const space = table === 'spaces' ? row.id : row.space_id
    return space ? spaces.includes(space) : row.user_id === userId
  }
  for (const table of SYNCED_TABLES.filter((each) => each !== 'fx_rates')) {
    const here = contents[table] ?? []
    const columns = Object.keys(here[0] ?? { id: '' })
    const there = service.control
      .rows({ table })
      .filter((row) => isTheirs(table, row))
      .sort((a, b) => (a.id < b.id ? -1 : 1))
      .map((row) => Object.fromEntries(columns.map((column) => [column, row[column] ?? null])))
    expect(here, table).toEqual(there)
  }
}
