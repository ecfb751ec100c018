import { expect } from 'vitest'
import type { TransactionRecord } from '@/data/schema/records'
import type { Row } from '../service/rows'
import type { Refusal } from './refusals'

/** All that was done to one expense, on whichever devices. */
type Entry = {
  /** Whose budget it is in; null for the shared one. */
  ownerId: string | null
  edits: { amount: number; at: number }[]
  /** A move deletes it, too, and creates another in its place. */
  deletions: { at: number; movedTo?: string }[]
  /** Some of it may not count, as its writer was just losing the right to it. */
  isDoubtful: boolean
  /** Whether the service has it: a refusal may have come after a lost answer. */
  isStored: 'surely' | 'perhaps' | 'never'
}

type Created = Pick<TransactionRecord, 'id' | 'userId' | 'spaceId' | 'amount' | 'updatedAt'>

const latest = (changes: readonly { at: number }[]): number =>
  Math.max(...changes.map(({ at }) => at))

/** Knows from what people did what the service must hold in the end. */
export function createLedger() {
  const entries = new Map<string, Entry>()
  let hasErased = false

  /** What becomes of the writes that a journal tells of. */
  function refuse({ op, rowId, message }: Refusal): void {
    const entry = entries.get(rowId)
    if (op === 'move') {
      // The message names both rows: now there is only the old one.
      const isNew = (id: string) => message.includes(`new ${id}`)
      for (const [id, moved] of entries) if (isNew(id)) moved.isStored = 'never'
      if (!entry) return
      entry.deletions = entry.deletions.filter(({ movedTo }) => !movedTo || !isNew(movedTo))
      // The move may have been made, unheard, and then its new row erased.
      entry.isDoubtful ||= hasErased
    } else if (entry) {
      if (op === 'put') entry.isStored = 'perhaps'
      else entry.isDoubtful = true
    }
  }

  function check(id: string, entry: Entry, row: Row | undefined): void {
    if (!row) expect(entry.isStored, `${id} is gone in silence`).not.toBe('surely')
    if (!row || entry.isDoubtful || entry.isStored === 'perhaps') return
    expect(entry.isStored, `${id} lives twice`).toBe('surely')
    const { edits, deletions } = entry
    const isDeleted = row.deleted_at !== null
    // A deletion loses against a later edit that the service has got first.
    if (deletions.length === 0) expect(isDeleted, `${id} was deleted by nobody`).toBe(false)
    else if (latest(deletions) >= latest(edits)) expect(isDeleted, `${id} lives on`).toBe(true)
    if (isDeleted) return
    const last = edits.filter(({ at }) => at === latest(edits)).map(({ amount }) => amount)
    expect(last, `the amount of ${id}`).toContain(row.amount)
  }

  return {
    has: (id: string): boolean => entries.has(id),
    isShared: (id: string): boolean => entries.get(id)?.ownerId === null,

    created({ id, userId, spaceId, amount, updatedAt }: Created): void {
      entries.set(id, {
        ownerId: spaceId === null ? userId : null,
        edits: [{ amount, at: updatedAt.getTime() }],
        deletions: [],
        isDoubtful: false,
        isStored: 'surely',
      })
    },

    edited({ id, amount, updatedAt }: TransactionRecord): void {
      entries.get(id)?.edits.push({ amount, at: updatedAt.getTime() })
    },

    /** `movedTo` is the row that has taken its place. */
    deleted(id: string, at: Date, movedTo?: string): void {
      entries.get(id)?.deletions.push({ at: at.getTime(), ...(movedTo && { movedTo }) })
    },

    /** Writes that may or may not reach the service. */
    doubt(ids: readonly string[]): void {
      for (const id of ids) {
        const entry = entries.get(id)
        if (entry) Object.assign(entry, { isDoubtful: true, isStored: 'perhaps' })
      }
    },

    /** A personal budget is erased, whichever devices still hold it. */
    erased(ownerId: string): void {
      hasErased = true
      for (const [id, entry] of entries) if (entry.ownerId === ownerId) entries.delete(id)
    },

    /** What was entered without an account now belongs to one. */
    broughtAlong(from: string, to: string): void {
      for (const entry of entries.values()) if (entry.ownerId === from) entry.ownerId = to
    },

    /** Once everything has been sent: compares with the service, and goes on from what it holds. */
    settle(rows: readonly Row[], refusals: readonly Refusal[]): void {
      for (const refusal of refusals) refuse(refusal)
      const held = new Map(rows.map((row) => [row.id, row]))
      for (const [id, entry] of entries) check(id, entry, held.get(id))
      expect(
        rows.filter(({ id }) => !entries.has(id)),
        'rows that should be gone',
      ).toEqual([])

      hasErased = false
      entries.clear()
      for (const { id, amount, user_id, space_id, updated_at, deleted_at } of rows) {
        const at = Date.parse(String(updated_at))
        entries.set(id, {
          ownerId: space_id === null ? String(user_id) : null,
          edits: [{ amount: Number(amount), at }],
          deletions: deleted_at === null ? [] : [{ at }],
          isDoubtful: false,
          isStored: 'surely',
        })
      }
    },
  }
}
