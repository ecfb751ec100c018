import type { MessageKey } from '@/i18n'

/** Why a write was refused, as the user is told. */
type RejectionReason = MessageKey extends infer Key
  ? Key extends `rejections.reason.${infer Reason}`
    ? Reason
    : never
  : never

export type RefusedPayload = Readonly<Record<string, unknown>>

interface Refusal {
  readonly tableName: string
  /** In lower case. */
  readonly op: string
  readonly code: string
  readonly message: string
}

interface Signature {
  readonly reason: RejectionReason
  /** In these three "*" stands for anything, and a bar separates alternatives. */
  readonly code: string
  readonly table: string
  readonly op: string
  /** What the match rests on. */
  readonly by: string
}

/** How each reason is recognised. */
export const REASON_SIGNATURES: readonly Signature[] = [
  {
    reason: 'appOutdated',
    code: '23514',
    table: 'transactions',
    op: 'put',
    by: 'тело: перевод без transfer_amount',
  },
  {
    reason: 'missingOrInaccessible',
    code: '23503',
    table: '*',
    op: 'put|patch',
    by: 'код: любое нарушение внешнего ключа при записи',
  },
  {
    reason: 'duplicate',
    code: '23505',
    table: '*',
    op: '*',
    by: 'код: любое нарушение уникальности',
  },
  {
    reason: 'appError',
    code: 'validation|not_translatable|not_writable|scope_immutable',
    table: '*',
    op: '*',
    by: 'код: данные не той формы; у scope_immutable один источник, барьер области',
  },
  {
    reason: 'ownerOnly',
    code: 'role',
    table: '*',
    op: '*',
    by: 'код: один источник, барьер действий владельца пространства',
  },
  {
    reason: 'contributionPair',
    code: 'contribution_pair',
    table: 'transactions',
    op: '*',
    by: 'код: сервис откатил пару взноса целиком; причина из сообщения не видна',
  },
  {
    reason: 'personalErased',
    code: 'personal_erased',
    table: '*',
    op: '*',
    by: 'код: один источник, эпоха личных данных (сервис и собственная чистка очереди)',
  },
  {
    reason: 'contributionPairMissing',
    code: 'contribution_pair',
    table: 'transactions',
    op: '*',
    by: 'код и сообщение: первая половина упала с missing или 23503',
  },
  {
    reason: 'contributionPairDuplicate',
    code: 'contribution_pair',
    table: 'transactions',
    op: '*',
    by: 'код и сообщение: первая половина упала с 23505',
  },
  {
    reason: 'moveStayedShared',
    code: 'move_pair',
    table: 'transactions',
    op: '*',
    by: 'код: один источник, пара смены области; тело: новая строка личная (space_id пуст)',
  },
  {
    reason: 'moveStayedPersonal',
    code: 'move_pair',
    table: 'transactions',
    op: '*',
    by: 'код: один источник, пара смены области; тело: новая строка в пространстве',
  },
  {
    reason: 'contributionPairStale',
    code: 'contribution_pair',
    table: 'transactions',
    op: '*',
    by: 'код и сообщение: первая половина устарела (stale)',
  },
  {
    reason: 'rateRestamp',
    code: 'fx_rate_restamp',
    table: 'transactions',
    op: 'put|patch',
    by: 'код: один источник, отправка без "fx" округлила бы курс после смены основной валюты',
  },
  {
    reason: 'tombstoneExpired',
    code: 'tombstone_expired',
    table: '*',
    op: 'patch|put',
    by: 'код: один источник, запись снимает deleted_at с давно удалённой строки',
  },
  {
    reason: 'amountMainIdentity',
    code: 'amount_main_identity',
    table: 'transactions',
    op: 'put|patch',
    by: 'код: один источник, живая запись в основной валюте, где amount_main не равен amount или fx_rate не 1',
  },
]

/** What a few reasons ask for beyond their signature. */
const CONDITIONS: Readonly<
  Partial<Record<RejectionReason, (message: string, payload: RefusedPayload) => boolean>>
> = {
  appOutdated: (_, payload) => payload.type === 'transfer' && payload.transfer_amount == null,
  contributionPairMissing: (message) => /\b(23503|missing)\b/.test(message),
  contributionPairDuplicate: (message) => /\b23505\b/.test(message),
  contributionPairStale: (message) => /\bstale\b/.test(message),
  moveStayedShared: (_, payload) => !payload.space_id,
  moveStayedPersonal: (_, payload) => Boolean(payload.space_id),
}

const fits = (pattern: string, word: string): boolean =>
  pattern === '*' || pattern.split('|').includes(word)

/** The most telling reason that fits a refused write. */
export function reasonOf(
  { tableName, op, code, message }: Refusal,
  payload: RefusedPayload,
): RejectionReason {
  const reasons = REASON_SIGNATURES.filter(
    (signature) =>
      fits(signature.code, code) && fits(signature.table, tableName) && fits(signature.op, op),
  ).map(({ reason }) => reason)
  return (
    reasons.find((reason) => CONDITIONS[reason]?.(message, payload)) ??
    reasons.find((reason) => !CONDITIONS[reason]) ??
    'neutral'
  )
}
