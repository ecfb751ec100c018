import type { AmountMinor, CivilDay, SpaceContributionResponse } from '@/core'
import { localDayOf } from '@/i18n'
import { offline } from '@/platform/offline'
import { ApiError, putSpaceContribution } from '@/services'
import { NotFoundError, ValidationError } from '../access/errors'
import { findVisible, mainCurrencyOfScope, requireVisibleRow } from '../access/rules'
import { db } from '../database'
import { ownerId } from '../owner/owner'
import { TABLES } from '../schema/tables'
import { agreementOccurrenceIds } from './agreementPairs'
import {
  type AgreementPostResult,
  agreementInputFor,
  postAgreementOccurrence,
} from './agreementPosting'
import {
  findLegacyContributionTemplate,
  type LegacyTemplate,
  transitionPostsThisMonth,
} from './agreementPrompt'
import { reconcileSpace } from './agreementReconcile'
import {
  agreementTemplateId,
  ensureAgreementTemplate,
  hasHadTemplate,
  myAgreementTemplate,
} from './agreementTemplates'
import { rememberAnswer } from './agreementTerms'
import { deleteContribution, setContributionAmount } from './pairs'

// ---- Refusals --------------------------------------------------------------------------------

export class NetworkRequiredError extends Error {
  override readonly name = 'NetworkRequiredError'

  constructor() {
    super('contribution agreement: network required')
  }
}

/** The template to retire has something to post first, or to be confirmed. */
export class LegacyTemplateDueError extends Error {
  override readonly name = 'LegacyTemplateDueError'

  constructor(
    readonly templateId: string,
    readonly reason: 'due' | 'awaits-confirmation' = 'due',
  ) {
    super(`legacy contribution template ${templateId} has a due occurrence`)
  }
}

/** An agreement can't take over from a template whose paying account was deleted. */
export class LegacyAccountGoneError extends Error {
  override readonly name = 'LegacyAccountGoneError'

  constructor(readonly templateId: string) {
    super(`legacy contribution template ${templateId} has no live source account`)
  }
}

/** Whoever has a recurring contribution can't leave the question open. */
export class LegacySkipError extends Error {
  override readonly name = 'LegacySkipError'

  constructor(readonly templateId: string) {
    super(`legacy contribution template ${templateId} is live: skip is not an answer`)
  }
}

// ---- Saving ----------------------------------------------------------------------------------

/** What a member says when asked for their monthly contribution. */
export type AgreementAnswer = {
  spaceId: string
  /** 0 for nothing; null skips the question. */
  amountMinor: AmountMinor | null
  today: Date
  /** The recurring contribution that the agreement takes the place of. */
  retireTemplateId?: string
  /** Both are needed for an amount, unless it takes over a template with its accounts. */
  fromAccountId?: string
  targetAccountId?: string
  /** Post this month's contribution at once, or change the one that is posted. */
  postThisMonth?: boolean
  changeThisMonth?: boolean
}

export type AgreementSaveResult = {
  terms: SpaceContributionResponse
  templateId: string | null
  /** Null when there was nothing to post. */
  postedThisMonth: AgreementPostResult | null
  changedThisMonth: MonthChange
}

type MonthChange = 'none' | 'deleted' | 'changed'

/** Saves the answer with the service, then makes this device follow it. */
export async function saveContributionAgreement(
  answer: AgreementAnswer,
): Promise<AgreementSaveResult> {
  if (offline.get()) throw new NetworkRequiredError()
  const { spaceId, today } = answer
  const amount = answer.amountMinor ?? 0
  const day = localDayOf(today)
  const currency = await mainCurrencyOfScope({ kind: 'space', spaceId })
  const isNew = amount > 0 && !(await myAgreementTemplate(spaceId))
  const { legacy, accounts } = await checkedAnswer(answer, day, isNew)

  const said = { amountMinor: answer.amountMinor, currency }
  const terms = legacy
    ? await putAnswer(spaceId, { ...said, retireTemplateId: legacy.id, localDay: day })
    : await putAgreement(spaceId, said, isNew)
  rememberAnswer(terms)

  let templateId: string | null = null
  if (accounts) {
    const seq = terms.contributionSeq
    const template = { spaceId, seq, amountMinor: amount, currency, ...accounts, today }
    // The service turns a retired template into the agreement's; that arrives by sync.
    templateId = legacy
      ? await agreementTemplateId(spaceId, seq)
      : (await ensureAgreementTemplate(template)).id
  }
  await reconcileSpace(spaceId)

  const changedThisMonth = answer.changeThisMonth
    ? await changeThisMonth(spaceId, amount, today)
    : 'none'
  const postsNow = answer.postThisMonth || (legacy && transitionPostsThisMonth(legacy, today))
  const postedThisMonth =
    templateId && postsNow && changedThisMonth === 'none'
      ? await postAgreementOccurrence({
          templateId,
          spaceId,
          day,
          date: today,
          today,
          ...(legacy && accounts && { accounts, extraLineage: [legacy.id] }),
          origin: 'sheet',
        })
      : null
  return { terms, templateId, postedThisMonth, changedThisMonth }
}

type PostingAccounts = { fromAccountId: string; targetAccountId: string }

/** The template that the answer retires, and the accounts of an agreed amount. */
type CheckedAnswer = { legacy: LegacyTemplate | null; accounts: PostingAccounts | null }

/** Refuses an answer that could not be followed, before the service hears of it. */
async function checkedAnswer(
  { spaceId, amountMinor, retireTemplateId, fromAccountId, targetAccountId }: AgreementAnswer,
  day: CivilDay,
  isNew: boolean,
): Promise<CheckedAnswer> {
  const legacy = await findLegacyContributionTemplate(spaceId)
  if (amountMinor === null) {
    if (legacy) throw new LegacySkipError(legacy.id)
    if (retireTemplateId) throw new ValidationError('a transition needs an amount')
    return { legacy: null, accounts: null }
  }

  const retiredId = retireTemplateId ?? (isNew || amountMinor === 0 ? legacy?.id : undefined)
  if (retiredId === undefined) {
    if (amountMinor === 0) return { legacy: null, accounts: null }
    if (!fromAccountId || !targetAccountId) {
      throw new ValidationError('an agreement amount needs both accounts')
    }
    return { legacy: null, accounts: { fromAccountId, targetAccountId } }
  }

  if (legacy?.id !== retiredId) {
    throw new NotFoundError(TABLES.recurringTransactions.name, retiredId)
  }
  if (legacy.nextDate <= day) {
    throw new LegacyTemplateDueError(legacy.id, legacy.autoPost ? 'due' : 'awaits-confirmation')
  }
  if (amountMinor === 0) return { legacy, accounts: null }
  const source = await findVisible(db, 'accounts', legacy.accountId)
  if (source?.spaceId !== null) throw new LegacyAccountGoneError(legacy.id)
  return {
    legacy,
    accounts: { fromAccountId: source.id, targetAccountId: legacy.targetAccountId },
  }
}

type AnswerCall = Parameters<typeof putSpaceContribution>

async function putAgreement(
  spaceId: AnswerCall[0],
  said: AnswerCall[1],
  isNew: boolean,
): Promise<SpaceContributionResponse> {
  if (!isNew) {
    const terms = await putAnswer(spaceId, said)
    // The template that this device knows may be from before the owner left, on another device.
    if (!terms.amountMinor || terms.contributionSeq > 0) return terms
  }
  return putNewAgreement(spaceId, said)
}

/**
 * A new agreement needs a template of its own, whose id all devices derive from the service's count.
 * That starts anew for whoever comes back to a space, where the first ids are taken by templates from
 * before: the service is asked to count on until it is past them.
 */
async function putNewAgreement(
  spaceId: AnswerCall[0],
  said: AnswerCall[1],
  countedTo = 0,
): Promise<SpaceContributionResponse> {
  const terms = await putAnswer(spaceId, { ...said, newGeneration: true })
  const seq = terms.contributionSeq
  // One that didn't count on would be asked for ever.
  if (seq <= countedTo) return terms
  const isTaken = await hasHadTemplate(db, await agreementTemplateId(spaceId, seq))
  return isTaken ? putNewAgreement(spaceId, said, seq) : terms
}

async function putAnswer(...call: AnswerCall): Promise<SpaceContributionResponse> {
  try {
    return await putSpaceContribution(...call)
  } catch (error) {
    if (error instanceof ApiError && error.status === 0) throw new NetworkRequiredError()
    throw error
  }
}

/** Brings this month's contribution, if there is one, to the new amount. */
async function changeThisMonth(
  spaceId: string,
  amount: AmountMinor,
  today: Date,
): Promise<MonthChange> {
  const ids = await agreementOccurrenceIds(ownerId(), spaceId, localDayOf(today))
  const personal = await findVisible(db, 'transactions', ids.personal)
  const shared = await findVisible(db, 'transactions', ids.shared)
  if (!personal || !shared) return 'none'
  if (amount <= 0) {
    await deleteContribution(ids.link)
    return 'deleted'
  }
  const priced = await agreementInputFor({
    amount,
    budgetCurrency: await mainCurrencyOfScope({ kind: 'space', spaceId }),
    from: await requireVisibleRow(db, 'accounts', personal.accountId),
    to: await requireVisibleRow(db, 'accounts', shared.accountId),
    day: localDayOf(personal.date),
    date: personal.date,
    today,
  })
  if (!priced.ok) throw new ValidationError(priced.message)
  await setContributionAmount(ids.link, { personal: priced.input.from, shared: priced.input.to })
  return 'changed'
}
