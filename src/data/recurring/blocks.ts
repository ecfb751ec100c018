import { type CivilDay, RRuleError } from '@/core'
import {
  MainCurrencyChangedError,
  NotFoundError,
  UnknownCurrencyError,
  ValidationError,
} from '../access/errors'
import { isSchemaFailure } from '../access/inputs'

/** Why a template does not post; screens have a text for each. */
export type RecurringBlockReason =
  | 'pending-edit'
  | 'backlog'
  | 'invalid-rrule'
  | 'no-rate'
  | 'space-unavailable'
  | 'invalid-data'
  | 'missing-account'
  | 'missing-category'
  | 'category-type'

/** A template that a pass could not bring up to date. */
export type RecurringBlock = {
  templateId: string
  reason: RecurringBlockReason
  /** The occurrence that it is stuck on. */
  stuckAt: CivilDay
  /** Device time in milliseconds. */
  at: number
  /** For the log alone. */
  message: string
  /** The row that is missing, if that is the reason. */
  ref?: { table: string; id: string }
}

/** Stops one template; the pass goes on with the next. */
export class TemplateBlockedError extends Error {
  override readonly name = 'TemplateBlockedError'

  constructor(
    readonly reason: RecurringBlockReason,
    message: string,
  ) {
    super(message)
  }
}

/** What a failure means for its template. One that isn't the template's own goes on as it is. */
export function blockOf(error: unknown, templateId: string, stuckAt: CivilDay): RecurringBlock {
  const reason = reasonOf(error)
  if (!reason || !(error instanceof Error)) throw error
  const block = { templateId, reason, stuckAt, at: Date.now(), message: error.message }
  if (!(error instanceof NotFoundError)) return block
  return { ...block, ref: { table: error.table, id: error.id } }
}

const MISSING: Partial<Record<string, RecurringBlockReason>> = {
  accounts: 'missing-account',
  categories: 'missing-category',
  // The service may delete a space before the owner's membership in it.
  spaces: 'space-unavailable',
}

function reasonOf(error: unknown): RecurringBlockReason | undefined {
  if (error instanceof TemplateBlockedError) return error.reason
  if (error instanceof RRuleError) return 'invalid-rrule'
  if (error instanceof NotFoundError) return MISSING[error.table]
  // Nothing can be priced in a currency that only a newer version knows.
  if (error instanceof UnknownCurrencyError) return 'no-rate'
  // A validation error too, so it comes first.
  if (error instanceof MainCurrencyChangedError) return 'no-rate'
  if (error instanceof ValidationError) return 'category-type'
  if (isSchemaFailure(error)) return 'invalid-data'
  // Money answers an amount that is too great for it with a range error.
  if (error instanceof RangeError) return 'invalid-data'
  // A row from the service may lack what its type promises.
  return error instanceof TypeError ? 'invalid-data' : undefined
}

/** One line with the count of each reason, and one with an example of each. */
export function logBlocks(blocks: readonly RecurringBlock[]): void {
  if (blocks.length === 0) return
  const counts = new Map<RecurringBlockReason, number>()
  for (const { reason } of blocks) counts.set(reason, (counts.get(reason) ?? 0) + 1)
  const reasons = [...counts].map(([reason, count]) => `${reason} ${count}`).join(', ')
  console.warn(`[recurring] заблокировано шаблонов: ${blocks.length}, причины: ${reasons}`)

  for (const reason of counts.keys()) {
    const example = blocks.find((block) => block.reason === reason)
    if (!example) continue
    const { templateId, stuckAt, message } = example
    console.warn(`[recurring] ${reason}: шаблон ${templateId}, дата ${stuckAt}: ${message}`)
  }
}
