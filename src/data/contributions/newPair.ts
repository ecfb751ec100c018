import { NotFoundError, ValidationError } from '../access/errors'
import { findVisible, getAccountInScope, scopeOfRow } from '../access/rules'
import { buildTransactionRow } from '../access/transactions'
import { db } from '../database'
import { sameCurrency } from '../money/mainCurrency'
import type { ContributionInput } from '../money/occurrenceInputs'
import type { AccountRecord, DataHandle, TransactionRecord } from '../schema/records'
import { PERSONAL_SCOPE } from '../scope/scope'
import { ensureContributionCategory } from '../seeding/seed'

/** Where both halves of a contribution belong. */
type PairPlaces = {
  /** The owner's own account that the money leaves. */
  from: AccountRecord
  /** The space's account that gets it. */
  to: AccountRecord
  /** The owner's category for money given to spaces. */
  categoryId: string
}

export async function pairPlaces(
  input: ContributionInput,
  /** By default any space of the owner. */
  spaceId?: string,
): Promise<PairPlaces> {
  const from = await getAccountInScope(input.from.accountId, PERSONAL_SCOPE)
  const to = await findVisible(db, 'accounts', input.to.accountId)
  if (!to?.spaceId || to.spaceId !== (spaceId ?? to.spaceId)) {
    throw new NotFoundError('accounts', input.to.accountId)
  }
  requireEqualAmounts(
    { amount: input.from.amount, currency: from.currency },
    { amount: input.to.amount, currency: to.currency },
  )
  return { from, to, categoryId: await ensureContributionCategory() }
}

type Money = Pick<TransactionRecord, 'amount' | 'currency'>

/** Within one currency, the space gets what the owner gives. */
export function requireEqualAmounts(from: Money, to: Money): void {
  if (from.amount !== to.amount && sameCurrency(from.currency, to.currency)) {
    throw new ValidationError('same-currency contribution requires equal amounts')
  }
}

type NewPair = PairPlaces & {
  contributionId: string
  /** For what a template posts; without ids, the halves get random ones. */
  personal?: { recurringId: string; occurrenceDay?: string; id?: string }
  shared?: { id: string }
  agreementOrigin?: TransactionRecord['agreementOrigin']
  /** Posted by the app, not the user. */
  byItself: boolean
}

/** Stores the owner's expense and the space's income of a contribution; gives the first. */
export async function insertPair(
  tx: DataHandle,
  { from, to, date, note }: ContributionInput,
  { contributionId, categoryId, agreementOrigin = null, byItself, ...pair }: NewPair,
): Promise<TransactionRecord> {
  const personal = await buildTransactionRow(
    tx,
    { ...from, type: 'expense', currency: pair.from.currency, categoryId, date, note },
    { ...pair.personal, scope: PERSONAL_SCOPE, byItself },
  )
  const shared = await buildTransactionRow(
    tx,
    { ...to, type: 'income', currency: pair.to.currency, date, note },
    { ...pair.shared, scope: scopeOfRow(pair.to), byItself },
  )
  await tx
    .insertInto('transactions')
    .values([
      { ...personal, contributionId, agreementOrigin },
      { ...shared, contributionId },
    ])
    .execute()
  return personal
}
