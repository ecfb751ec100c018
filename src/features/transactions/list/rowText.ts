import { contributionOf } from '@/core'
import { isDeletedSpaceContribution } from '@/data/contributions/pairs'
import type { CategoryRecord, SpaceRecord, TransactionRecord } from '@/data/schema/records'
import { type DatePrefs, formatDate, type Translate } from '@/i18n'

type Names = ReadonlyMap<string, string>

/** What the rows of a scope take their texts from. */
export type RowSources = {
  t: Translate
  prefs: DatePrefs
  accounts: Names
  categories: ReadonlyMap<string, Pick<CategoryRecord, 'name' | 'icon' | 'type'>>
  ownerId: string | null
  /** The user's shared budget. */
  space: Pick<SpaceRecord, 'id' | 'name'> | null
  /** The names of its members by user, former ones included; null until they are known. */
  members: Names | null
  /** Which shared budget each of the owner's contributions went to. */
  contributionSpaces: Names
  /** The owner's category for such contributions; null until it is known. */
  contributionCategoryId: string | null
}

/** The line under a row's title. Parts without a text are empty. */
export type RowDetailParts = { account: string; time: string; rest: string }

export const SEPARATOR = ' · '

/** What a row is called: a transfer by where it goes, anything else by its category. */
export function rowTitle(tx: TransactionRecord, sources: RowSources): string {
  const { t, space, contributionSpaces, contributionCategoryId } = sources
  const contribution = contributionOf(tx)
  if (contribution === null) {
    return isDeletedSpaceContribution(tx, contributionCategoryId)
      ? t('deletion.deletedSpaceContribution')
      : plainTitle(tx, sources)
  }
  if (tx.spaceId !== null) {
    const name = rowAuthor(tx, sources)
    return name ? t('space.contribution.incomeLabel', { name }) : plainTitle(tx, sources)
  }
  return space !== null && contributionSpaces.get(contribution) === space.id
    ? t('space.contribution.personalLabel', { space: space.name })
    : plainTitle(tx, sources)
}

const plainTitle = (tx: TransactionRecord, sources: RowSources): string =>
  sources.accounts.get(tx.transferAccountId ?? '') ?? rowCategory(tx, sources)

/** The category as a table names it: there, a transfer's accounts stand in a column of their own. */
export const rowCategory = (tx: TransactionRecord, { t, categories }: RowSources): string =>
  tx.type === 'transfer'
    ? t('tx.transfer')
    : (categories.get(tx.categoryId ?? '')?.name ?? t('tx.uncategorized'))

/** Who wrote a shared entry; null for a personal one, and while the members aren't known. */
export function rowAuthor(
  { spaceId, userId }: TransactionRecord,
  { t, ownerId, members }: RowSources,
): string | null {
  if (spaceId === null) return null
  if (userId === ownerId) return t('space.you')
  return members && (members.get(userId) ?? t('deletion.formerMember'))
}

export function rowDetails(tx: TransactionRecord, sources: RowSources): RowDetailParts {
  const { t, prefs, accounts } = sources
  const name = filled(accounts.get(tx.accountId))
  return {
    account: name && tx.type === 'transfer' ? t('tx.fromAccount', { name }) : name,
    time: formatDate(tx.date, 'time', prefs),
    rest: joined(contributionMark(tx, sources), tx.note),
  }
}

/** What a table tells of a row beside its note. */
export const rowMeta = (tx: TransactionRecord, sources: RowSources): string =>
  joined(rowAuthor(tx, sources), contributionMark(tx, sources))

/** The account of a table row; a transfer has two. */
export function rowAccounts(tx: TransactionRecord, { accounts }: RowSources): string {
  const source = accounts.get(tx.accountId) ?? ''
  if (tx.type !== 'transfer' || tx.transferAccountId === null) return source
  return `${source} → ${accounts.get(tx.transferAccountId) ?? ''}`
}

/** What a search looks into. */
export const searchFields = (tx: TransactionRecord, sources: RowSources) => [
  rowTitle(tx, sources),
  tx.note,
  sources.accounts.get(tx.accountId),
  sources.accounts.get(tx.transferAccountId ?? ''),
  rowAuthor(tx, sources),
]

const contributionMark = (tx: TransactionRecord, { t }: RowSources): string | null =>
  contributionOf(tx) === null ? null : t('space.contribution.pairMark')

const filled = (text: string | null | undefined): string => (text?.trim() ? text : '')

const joined = (...texts: (string | null)[]): string => texts.filter(filled).join(SEPARATOR)
