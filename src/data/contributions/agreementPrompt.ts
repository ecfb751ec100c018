import type { NotNull } from 'kysely'
import { type AmountMinor, legacyDueThisPeriod } from '@/core'
import { localDayOf } from '@/i18n'
import { findVisible, liveSpaceIds } from '../access/rules'
import { db } from '../database'
import { resolveTransfer } from '../money/rateInputs'
import { ownerId } from '../owner/owner'
import { rateOn } from '../rates/resolve'
import type { RecurringTransactionRecord } from '../schema/records'
import { agreementCheckpoint } from './agreementCheckpoint'
import { agreementOccurrenceIds } from './agreementPairs'
import { myAgreementTemplate } from './agreementTemplates'
import { agreedAmount, myAgreementTerms } from './agreementTerms'

/** A recurring contribution to a space that the owner set up without an agreement. */
export type LegacyTemplate = RecurringTransactionRecord & { targetAccountId: string }

/** What a space wants to know of the owner. */
export type AgreementPrompt =
  | { kind: 'none' }
  | { kind: 'ask' }
  /** An agreement is to take the place of a recurring contribution. */
  | { kind: 'transition'; legacy: LegacyTemplate }
  /** There are both. */
  | { kind: 'second-template'; legacy: LegacyTemplate }
  /** The amount is agreed on, but not the accounts. */
  | { kind: 'pick-account'; amountMinor: AmountMinor }

export type AgreementPromptKind = AgreementPrompt['kind']

export async function agreementPromptFor(spaceId: string): Promise<AgreementPrompt> {
  const terms = agreementCheckpoint.get() ? await myAgreementTerms(spaceId) : null
  if (!terms) return { kind: 'none' }
  const amountMinor = agreedAmount(terms)
  const template = await myAgreementTemplate(spaceId)
  const legacy = await findLegacyContributionTemplate(spaceId)
  if (legacy && !(amountMinor !== null && template)) return { kind: 'transition', legacy }
  if (!terms.answered) return { kind: 'ask' }
  if (amountMinor === null) return { kind: 'none' }
  if (!template) return { kind: 'pick-account', amountMinor }
  return legacy ? { kind: 'second-template', legacy } : { kind: 'none' }
}

// ---- Recurring contributions without an agreement --------------------------------------------

/** The oldest one to this space. */
export async function findLegacyContributionTemplate(
  spaceId: string,
): Promise<LegacyTemplate | null> {
  const accounts = db
    .selectFrom('accounts')
    .select('id')
    .where('spaceId', '=', spaceId)
    .where('spaceId', 'in', liveSpaceIds())
  const template = await db
    .selectFrom('recurringTransactions')
    .selectAll()
    .where('type', '=', 'contribution')
    .where('userId', '=', ownerId())
    .where('spaceId', 'is', null)
    .where('agreementSpaceId', 'is', null)
    .where('deletedAt', 'is', null)
    .where('targetAccountId', 'in', accounts)
    .orderBy('createdAt')
    .limit(1)
    .$narrowType<{ targetAccountId: NotNull }>()
    .executeTakeFirst()
  return template ?? null
}

/** A template's amount in the currency of the space, at today's rate. */
export async function legacyAmountInBudget(
  { amount, currency }: Pick<RecurringTransactionRecord, 'amount' | 'currency'>,
  budgetCurrency: string,
  now: Date,
): Promise<{ ok: true; minor: AmountMinor } | { ok: false; reason: 'no-rate' }> {
  const rate = await rateOn(currency, budgetCurrency, localDayOf(now), now)
  if (rate === null) return NO_RATE
  const converted = resolveTransfer({
    amount,
    sourceCurrency: currency,
    destinationCurrency: budgetCurrency,
    rateInput: rate,
    verbatim: true,
  })
  return converted.ok ? { ok: true, minor: converted.transferAmount } : NO_RATE
}

const NO_RATE = { ok: false, reason: 'no-rate' } as const

/** Whether the template still has to post this month, which its agreement then does at once. */
export const transitionPostsThisMonth = (
  { nextDate }: Pick<RecurringTransactionRecord, 'nextDate'>,
  now: Date,
): boolean => legacyDueThisPeriod(nextDate, localDayOf(now))

// ---- This month ------------------------------------------------------------------------------

/** Whether the app by itself has posted this month's agreed contribution, and it is still there. */
export async function agreementPostedByEngine(spaceId: string, now: Date): Promise<boolean> {
  const { personal } = await agreementOccurrenceIds(ownerId(), spaceId, localDayOf(now))
  const half = await findVisible(db, 'transactions', personal)
  return half?.agreementOrigin === 'engine'
}
