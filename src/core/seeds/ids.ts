import { CONTRIBUTION_CATEGORY_KEY, SEED_GROUP_KEY, SEED_SPACE_ACCOUNT_KEY } from './seeds'

/** The texts that name a derived row; all devices hash them into the same id. */
export type IdParts = readonly string[]

/** The id of a derived row: a lower-case UUID with version 5. */
export type DeterministicUuid = string

export const DETERMINISTIC_ID_SEPARATOR = '|'

/** The text whose SHA-256 digest becomes the row's id. */
export function deterministicIdInput(parts: IdParts): string {
  return parts.join(DETERMINISTIC_ID_SEPARATOR)
}

/** Lays a SHA-256 digest (lower-case hexadecimal) out as a UUID. */
export function formatDeterministicUuid(digest: string): DeterministicUuid {
  // Version and variant take the places of digits 13 and 17, as RFC 4122 wants.
  const variant = ((Number.parseInt(digest.charAt(16), 16) & 3) | 8).toString(16)
  return [
    digest.slice(0, 8),
    digest.slice(8, 12),
    `5${digest.slice(13, 16)}`,
    `${variant}${digest.slice(17, 20)}`,
    digest.slice(20, 32),
  ].join('-')
}

/** Whether an id was derived from what its row stands for; ids of rows that users add are random. */
export const isDeterministicUuid = (id: string): boolean => id.charAt(14) === '5'

/** The first id part of a row: its space, or its owner when it is personal. */
export function categoryScopeKey(row: { spaceId: string | null; userId: string }): string {
  return row.spaceId || row.userId
}

export function seedGroupIdParts(scopeKey: string): IdParts {
  return [scopeKey, 'seed-group', SEED_GROUP_KEY]
}

export function seedCategoryIdParts(scopeKey: string, categoryKey: string): IdParts {
  return [scopeKey, 'seed-category', categoryKey]
}

export function seedSpaceAccountIdParts(scopeKey: string): IdParts {
  return [scopeKey, 'seed-account', SEED_SPACE_ACCOUNT_KEY]
}

export function contributionCategoryIdParts(scopeKey: string): IdParts {
  return [scopeKey, 'system-category', CONTRIBUTION_CATEGORY_KEY]
}

export function budgetPeriodIdParts(
  scopeKey: string,
  periodType: string,
  periodStart: string,
): IdParts {
  return [scopeKey, periodType, periodStart]
}

export function budgetAllocationIdParts(
  scopeKey: string,
  budgetPeriodId: string,
  categoryId: string,
): IdParts {
  return [scopeKey, budgetPeriodId, categoryId]
}
