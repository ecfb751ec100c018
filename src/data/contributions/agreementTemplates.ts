import {
  type AmountMinor,
  CONTRIBUTION_AGREEMENT_RRULE,
  contributionAgreementTemplateIdParts,
  nextAgreementPeriodStart,
} from '@/core'
import { localDayOf } from '@/i18n'
import { ValidationError } from '../access/errors'
import { newRow } from '../access/newRow'
import { requireInScope, scopeWhere, softDelete, updateRow } from '../access/rules'
import { db } from '../database'
import { sameCurrency } from '../money/mainCurrency'
import { deterministicId } from '../owner/ids'
import { ownerId } from '../owner/owner'
import type { DataHandle, RecurringTransactionRecord } from '../schema/records'
import { PERSONAL_SCOPE, type Scope } from '../scope/scope'

// ---- Finding ---------------------------------------------------------------------------------

/** The owner's templates that post agreed contributions, to one space or to all; oldest first. */
export function liveAgreementTemplates(handle: DataHandle, spaceId?: string) {
  const templates = handle
    .selectFrom('recurringTransactions')
    .selectAll()
    .where('userId', '=', ownerId())
    .where('spaceId', 'is', null)
    .where('agreementSpaceId', 'is not', null)
    .where('deletedAt', 'is', null)
    .orderBy('createdAt')
  return spaceId === undefined ? templates : templates.where('agreementSpaceId', '=', spaceId)
}

/**
 * The template that posts the owner's agreed contribution to a space. One whose account was deleted
 * can't: the owner has to choose accounts anew.
 */
export async function myAgreementTemplate(
  spaceId: string,
): Promise<RecurringTransactionRecord | null> {
  const templates = await liveAgreementTemplates(db, spaceId)
    .where('accountId', 'in', liveAccountIds(PERSONAL_SCOPE))
    .where('targetAccountId', 'in', liveAccountIds({ kind: 'space', spaceId }))
    .execute()
  return templates.at(-1) ?? null
}

const liveAccountIds = (scope: Scope) =>
  db
    .selectFrom('accounts')
    .select('accounts.id')
    .where(scopeWhere('accounts', scope))
    .where('accounts.deletedAt', 'is', null)

/** Each agreement of a member with a space has one template, with the same id on all devices. */
export const agreementTemplateId = async (spaceId: string, seq: number): Promise<string> =>
  deterministicId(contributionAgreementTemplateIdParts(ownerId(), spaceId, seq))

/** Whether an agreement has its template, or had it. */
export async function hasHadTemplate(handle: DataHandle, id: string): Promise<boolean> {
  const known = await handle
    .selectFrom('recurringTransactions')
    .select('id')
    .where('id', '=', id)
    .executeTakeFirst()
  return known !== undefined
}

// ---- Writing ---------------------------------------------------------------------------------

type NewAgreementTemplate = {
  spaceId: string
  /** Which of the member's agreements with the space this is. */
  seq: number
  amountMinor: AmountMinor
  /** The space's. */
  currency: string
  fromAccountId: string
  targetAccountId: string
  today: Date
}

/** Gives an agreement its template, in place of any older ones, unless it has or had it. */
export async function ensureAgreementTemplate(
  agreement: NewAgreementTemplate,
): Promise<{ id: string; created: boolean }> {
  const { spaceId, amountMinor, currency, fromAccountId, targetAccountId, today } = agreement
  if (amountMinor <= 0) throw new ValidationError('an agreement template needs an amount')
  const id = await agreementTemplateId(spaceId, agreement.seq)
  return db.transaction().execute(async (tx) => {
    await requireInScope(tx, 'accounts', fromAccountId, PERSONAL_SCOPE)
    await requireInScope(tx, 'accounts', targetAccountId, { kind: 'space', spaceId })
    if (await hasHadTemplate(tx, id)) return { id, created: false }

    for (const older of await liveAgreementTemplates(tx, spaceId).execute()) {
      await softDelete(tx, 'recurringTransactions', older.id)
    }
    await tx
      .insertInto('recurringTransactions')
      .values({
        ...newRow(PERSONAL_SCOPE, id),
        type: 'contribution',
        amount: amountMinor,
        currency: currency.toUpperCase(),
        accountId: fromAccountId,
        rrule: CONTRIBUTION_AGREEMENT_RRULE,
        nextDate: nextAgreementPeriodStart(localDayOf(today)),
        autoPost: true,
        targetAccountId,
        agreementSpaceId: spaceId,
      })
      .execute()
    return { id, created: true }
  })
}

/** Does nothing to a template that is gone, or that is no agreement's. */
export const softDeleteAgreementTemplate = (id: string): Promise<void> =>
  db.transaction().execute(async (tx) => {
    if (await liveTemplate(tx, id)) await softDelete(tx, 'recurringTransactions', id)
  })

/** Makes a template show what was agreed; false when it did already. */
export async function mirrorAgreementAmount(
  { id, ...shown }: RecurringTransactionRecord,
  amount: AmountMinor,
  currency: string,
): Promise<boolean> {
  if (shown.amount === amount && sameCurrency(shown.currency, currency)) return false
  return db.transaction().execute(async (tx) => {
    const template = await liveTemplate(tx, id)
    if (!template) return false
    await updateRow(tx, 'recurringTransactions', template, {
      amount,
      currency: currency.toUpperCase(),
    })
    return true
  })
}

const liveTemplate = (tx: DataHandle, id: string) =>
  liveAgreementTemplates(tx).where('id', '=', id).executeTakeFirst()
