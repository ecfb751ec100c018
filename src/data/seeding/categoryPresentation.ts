import {
  buildSeedIndex,
  categoryScopeKey,
  presentCategory,
  type SeedIndex,
  type SeedLocale,
} from '@/core'
import { sha256Hex } from '@/platform/random'
import { createStore } from '@/platform/store'
import type { CategoryRecord } from '../schema/records'

/*
 * Seeded categories keep the language they were seeded in. Another reader sees them in their own,
 * recognised by their ids or names; what a user has renamed stays.
 */

/** Which ids are seeded categories, by the space or the user they belong to. */
type SeedIndexes = ReadonlyMap<string, SeedIndex>

export const seedIndexes = createStore<SeedIndexes>(new Map())

const loads = new Map<string, Promise<SeedIndex>>()

/** Works out the ids of one space's or user's seeded categories, once. */
export function loadSeedIndex(scopeKey: string): Promise<SeedIndex> {
  let load = loads.get(scopeKey)
  if (!load) {
    load = buildIndex(scopeKey)
    loads.set(scopeKey, load)
  }
  return load
}

async function buildIndex(scopeKey: string): Promise<SeedIndex> {
  // Where ids can't be worked out, names still tell most seeded categories.
  const index = await buildSeedIndex(scopeKey, sha256Hex).catch((): SeedIndex => new Map())
  seedIndexes.set(new Map(seedIndexes.get()).set(scopeKey, index))
  return index
}

/** Whose index the rows still need. */
export function missingSeedIndexes(
  rows: readonly CategoryRecord[],
  indexes: SeedIndexes = seedIndexes.get(),
): string[] {
  return [...new Set(rows.map(categoryScopeKey))].filter((key) => !indexes.has(key)).sort()
}

/** The rows as a reader of this language sees them. */
export const presentCategories = (
  rows: readonly CategoryRecord[],
  locale: SeedLocale,
  indexes: SeedIndexes = seedIndexes.get(),
): CategoryRecord[] =>
  rows.map((row) => presentCategory(row, locale, indexes.get(categoryScopeKey(row))))
