import type { TransactionRecord } from '@/data/schema/records'
import type { TransactionDayGroup } from './groups'

/** The kinds a list can be narrowed to, in the order of their chips. */
export const TX_KINDS = ['all', 'expense', 'income', 'transfer'] as const
type TxKind = (typeof TX_KINDS)[number]

export type TxFilter = {
  /** As it was typed. */
  query: string
  kind: TxKind
}

export const EMPTY_FILTER: TxFilter = Object.freeze({ query: '', kind: 'all' })

/** The texts of a row that a search looks into; some rows lack some of them. */
export type SearchFields = (tx: TransactionRecord) => readonly (string | null | undefined)[]

/** Texts that differ only in case or in the dots of "ё" are the same to a search. */
const normalizeSearch = (text: string): string => text.toLowerCase().replaceAll('ё', 'е').trim()

export const isFilterActive = ({ query, kind }: TxFilter): boolean =>
  kind !== 'all' || normalizeSearch(query) !== ''

/** The days with only those rows that pass; days without any are left out. */
export function filterDays(
  days: readonly TransactionDayGroup[],
  { query, kind }: TxFilter,
  fieldsOf: SearchFields,
): TransactionDayGroup[] {
  const searched = normalizeSearch(query)
  const passes = (tx: TransactionRecord) =>
    (kind === 'all' || tx.type === kind) &&
    (searched === '' || fieldsOf(tx).some((text) => normalizeSearch(text ?? '').includes(searched)))
  return days
    .map((day) => ({ ...day, transactions: day.transactions.filter(passes) }))
    .filter(({ transactions }) => transactions.length > 0)
}
