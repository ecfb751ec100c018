import { type AmountMinor, PERSONAL_ERASED } from '@/core'
import type { SyncRejectionRecord } from '@/data/schema/records'
import {
  defaultDatePrefs,
  formatDate,
  localeOf,
  type PlainMessageKey,
  type Translate,
} from '@/i18n'
import { readJson } from '@/platform/readJson'
import { kindOf, type RejectionKind } from '@/sync'
import type { MoneyType } from '@/ui/text/Money'
import { type RefusedPayload, reasonOf } from './rejectionReasons'

export { kindOf, type RejectionKind } from '@/sync'

/** A text that waits for the language it is read in. */
type MessageRef = (t: Translate) => string

/** What a card tells of one refused write. */
export interface RejectionView {
  readonly id: string
  readonly kind: RejectionKind
  readonly tag: PlainMessageKey
  readonly what: MessageRef
  readonly amount: RefusedAmount | null
  readonly reason: PlainMessageKey
}

interface RefusedAmount {
  readonly minor: AmountMinor
  readonly currency: string
  readonly type: MoneyType
}

/** A lost record weighs more than an edit or a deletion that was undone. */
export const TAG_TONE = {
  created: 'danger',
  edited: 'warning',
  deleted: 'warning',
} as const satisfies Record<RejectionKind, 'danger' | 'warning'>

type RefusedRow = Pick<
  SyncRejectionRecord,
  'id' | 'tableName' | 'op' | 'payload' | 'code' | 'message'
>

/** Describes an entry of the journal; `language` chooses how its date is written. */
export function describeRejection(row: RefusedRow, language: string): RejectionView {
  const payload = readPayload(row.payload)
  const kind = kindOf(row.op)
  const amount = row.tableName === 'transactions' ? readAmount(payload) : null
  return {
    id: row.id,
    kind,
    tag: `rejections.tag.${kind}`,
    what: amount
      ? describeMovement(amount.type, readDay(payload.date, language))
      : describeRecord(row.tableName, payload.name),
    amount,
    reason: `rejections.reason.${reasonOf(row, payload)}`,
  }
}

/** The refused columns; none where the content was removed or can't be read. */
function readPayload(text: string): RefusedPayload {
  const payload = readJson(text)
  return typeof payload === 'object' && payload !== null ? { ...payload } : {}
}

function readAmount({ amount, currency, type }: RefusedPayload): RefusedAmount | null {
  if (typeof amount !== 'number' || typeof currency !== 'string' || currency === '') return null
  const known = type === 'income' || type === 'transfer'
  return { minor: amount, currency, type: known ? type : 'expense' }
}

function readDay(moment: unknown, language: string): string {
  if (typeof moment !== 'number' && typeof moment !== 'string') return ''
  return formatDate(new Date(moment), 'dayMonth', defaultDatePrefs(localeOf(language)))
}

const describeMovement =
  (kind: MoneyType, date: string): MessageRef =>
  (t) => {
    const type = t(`rejections.type.${kind}`)
    return date === ''
      ? t('rejections.what.transactionUndated', { type })
      : t('rejections.what.transaction', { type, date })
  }

const RECORDS: Readonly<Partial<Record<string, PlainMessageKey>>> = {
  transactions: 'rejections.what.transactionEdit',
  accounts: 'rejections.what.account',
  categories: 'rejections.what.category',
  account_groups: 'rejections.what.accountGroup',
  budget_periods: 'rejections.what.budget',
  budget_allocations: 'rejections.what.budget',
  recurring_transactions: 'rejections.what.recurring',
  user_settings: 'rejections.what.settings',
  quick_queries: 'rejections.what.quickQuery',
}

function describeRecord(tableName: string, name: unknown): MessageRef {
  if (typeof name === 'string' && name !== '') {
    if (tableName === 'accounts') return (t) => t('rejections.what.accountNamed', { name })
    if (tableName === 'categories') return (t) => t('rejections.what.categoryNamed', { name })
  }
  return (t) => t(RECORDS[tableName] ?? 'rejections.what.row')
}

/** The bar's sentences for the codes of the whole journal. */
export function describeBar(codes: readonly string[]): MessageRef[] {
  const erased = codes.filter((code) => code === PERSONAL_ERASED).length
  const others = codes.length - erased
  const sentences: MessageRef[] = []
  if (erased > 0) sentences.push((t) => t('rejections.personalErased', { count: erased }))
  if (others > 0) sentences.push((t) => t('rejections.bar', { count: others }))
  return sentences
}
