import {
  CONTRIBUTION_CATEGORY_NAME,
  SEED_CATEGORIES,
  SEED_DESCRIPTIONS,
  SEED_GROUP_KEY,
  SEED_GROUP_NAME,
  SEED_NAMES,
  SEED_SPACE_ACCOUNT_NAME,
  type SeedLocale,
  seedCategoryIdParts,
  seedGroupIdParts,
  seedLocale,
  seedSpaceAccountIdParts,
} from '@/core'
import { contributionCategoryId } from '../access/categories'
import { NotFoundError } from '../access/errors'
import { newRow } from '../access/newRow'
import { hasLiveMembership, ownSettings, scopeWhere, updateRow } from '../access/rules'
import { db } from '../database'
import { MERGE_YIELD_AT } from '../owner/clock'
import { deterministicId } from '../owner/ids'
import { ownerId } from '../owner/owner'
import type { DataHandle } from '../schema/records'
import { TABLES } from '../schema/tables'
import { PERSONAL_SCOPE, type Scope, scopeKey } from '../scope/scope'

/*
 * What a new owner and a new space start with. All devices derive the same ids for these rows, so
 * that two devices which seed the same scope end up with one copy.
 */

/** Gives a new owner their first account group and categories; false if they had a group. */
export const seedIfEmpty = (): Promise<boolean> => seedScope(PERSONAL_SCOPE)

/** The same for a space that the owner is a member of. */
export async function seedSpaceIfEmpty(spaceId: string): Promise<boolean> {
  if (!(await hasLiveMembership(spaceId))) throw new NotFoundError(TABLES.spaces.name, spaceId)
  return seedScope({ kind: 'space', spaceId })
}

const seedScope = (scope: Scope): Promise<boolean> =>
  db.transaction().execute(async (tx) => {
    // Deleted groups count too: whoever removed them doesn't want them back.
    const known = await tx
      .selectFrom('accountGroups')
      .select('id')
      .where(scopeWhere('accountGroups', scope))
      .limit(1)
      .executeTakeFirst()
    if (known) return false

    const key = scopeKey(scope, ownerId())
    const locale = await ownersLocale(tx)
    const updated = scope.kind === 'space' ? { updatedAt: MERGE_YIELD_AT } : {}
    await tx
      .insertInto('accountGroups')
      .values({
        ...newRow(scope, await seedGroupId(key)),
        ...updated,
        name: SEED_GROUP_NAME[locale],
      })
      .execute()

    const categories = SEED_CATEGORIES.map(async (seed, sortOrder) => ({
      ...newRow(scope, await seedCategoryId(key, seed.key)),
      ...updated,
      name: SEED_NAMES[locale][seed.key],
      description: SEED_DESCRIPTIONS[locale][seed.key],
      type: seed.type,
      icon: seed.icon,
      color: seed.color,
      sortOrder,
    }))
    await tx
      .insertInto('categories')
      .values(await Promise.all(categories))
      .execute()
    return true
  })

/**
 * Gives the owner's own space its first account, in the space's currency. False when there is
 * nothing to do: another's space, one that has or had its account, or one without groups.
 */
export const ensureSpaceAccount = (spaceId: string): Promise<boolean> =>
  db.transaction().execute(async (tx) => {
    const space = await tx
      .selectFrom('spaces')
      .select('currency')
      .where('id', '=', spaceId)
      .where('ownerUserId', '=', ownerId())
      .where('deletedAt', 'is', null)
      .executeTakeFirst()
    if (!space) return false

    const id = await spaceAccountId(spaceId)
    const known = await tx
      .selectFrom('accounts')
      .select('id')
      .where((is) =>
        is.or([is('id', '=', id), is('spaceId', '=', spaceId).and('deletedAt', 'is', null)]),
      )
      .limit(1)
      .executeTakeFirst()
    if (known) return false

    const groups = await tx
      .selectFrom('accountGroups')
      .select('id')
      .where('spaceId', '=', spaceId)
      .where('deletedAt', 'is', null)
      .orderBy('sortOrder')
      .execute()
    const defaultGroup = await seedGroupId(spaceId)
    const group = groups.find((live) => live.id === defaultGroup) ?? groups[0]
    if (!group) return false

    await tx
      .insertInto('accounts')
      .values({
        ...newRow({ kind: 'space', spaceId }, id),
        updatedAt: MERGE_YIELD_AT,
        groupId: group.id,
        name: SEED_SPACE_ACCOUNT_NAME[await ownersLocale(tx)],
        type: 'cash',
        currency: space.currency,
      })
      .execute()
    return true
  })

/** The id of the owner's category for money given to spaces; it is there afterwards. */
export const ensureContributionCategory = (): Promise<string> =>
  db.transaction().execute(async (tx) => {
    const id = await contributionCategoryId(ownerId())
    const known = await tx
      .selectFrom('categories')
      .select(['id', 'spaceId', 'type', 'updatedAt', 'deletedAt'])
      .where('id', '=', id)
      .executeTakeFirst()
    // Earlier versions let it become an income, under which no contribution can be booked.
    if (known && (known.deletedAt || known.type !== 'expense')) {
      await updateRow(tx, 'categories', known, { type: 'expense', deletedAt: null })
    }
    if (known) return id

    await tx
      .insertInto('categories')
      .values({
        ...newRow(PERSONAL_SCOPE, id),
        updatedAt: MERGE_YIELD_AT,
        name: CONTRIBUTION_CATEGORY_NAME[await ownersLocale(tx)],
        type: 'expense',
        icon: 'users',
        color: '#0ea5e9',
        sortOrder: SEED_CATEGORIES.length,
      })
      .execute()
    return id
  })

/** The ids of a user's personal seeded rows, by seed key. */
export async function autoseedRowIds(
  userId: string,
): Promise<{ groups: Map<string, string>; categories: Map<string, string> }> {
  const categories = SEED_CATEGORIES.map(
    async ({ key }) => [key, await seedCategoryId(userId, key)] as const,
  )
  return {
    groups: new Map([[SEED_GROUP_KEY, await seedGroupId(userId)]]),
    categories: new Map(await Promise.all(categories)),
  }
}

/** The ids of all rows that the app by itself gives a user's personal budget or a space. */
export async function starterRowIds(budget: string): Promise<ReadonlySet<string>> {
  const { groups, categories } = await autoseedRowIds(budget)
  return new Set([
    ...groups.values(),
    ...categories.values(),
    await contributionCategoryId(budget),
    await spaceAccountId(budget),
  ])
}

const spaceAccountId = (spaceId: string): Promise<string> =>
  deterministicId(seedSpaceAccountIdParts(spaceId))

const seedGroupId = (key: string): Promise<string> => deterministicId(seedGroupIdParts(key))

const seedCategoryId = (key: string, seedKey: string): Promise<string> =>
  deterministicId(seedCategoryIdParts(key, seedKey))

/** Rows are named in the language that the owner has saved, whichever one this device speaks. */
async function ownersLocale(tx: DataHandle): Promise<SeedLocale> {
  const settings = await tx
    .selectFrom('userSettings')
    .select('locale')
    .where(ownSettings())
    .executeTakeFirst()
  return seedLocale(settings?.locale ?? '')
}
