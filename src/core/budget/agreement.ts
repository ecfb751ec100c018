import { addCivilDays, type CivilDay, civilDay, isCivilDay, monthlyBounds } from '../calendar/days'
import { fieldOf } from '../contract/bodyFields'
import type { AmountMinor } from '../money/money'
import type { IdParts } from '../seeds/ids'

/** Tells the service that this client posts agreed contributions itself. */
export const CONTRIBUTION_AGREEMENT_CAPABILITY = 'contribution-agreement'
export const CONTRIBUTION_AGREEMENT_CLAIM = 'contribution_agreement'

/** The refusal of an agreement change. */
export const CONTRIBUTION_AGREEMENT = 'contribution_agreement'
/** The refusal to retire a contribution template. */
export const RETIRE_INVALID = 'retire_invalid'

export const CONTRIBUTION_AGREEMENT_TEMPLATE_KEY = 'contribution-agreement'
export const CONTRIBUTION_AGREEMENT_OCCURRENCE_KEY = 'contribution-agreement-occ'
export const CONTRIBUTION_AGREEMENT_RRULE = 'FREQ=MONTHLY;BYMONTHDAY=1'

/** What a member of a space agreed to contribute every month. */
export type ContributionAgreementState =
  | { kind: 'unset'; answered: boolean }
  | { kind: 'none' }
  | { kind: 'amount'; amountMinor: AmountMinor; currency: string }

/** The first day of the month that a day's contribution belongs to. */
export function agreementPeriodStart(day: CivilDay): CivilDay {
  return monthlyBounds(requireDay(day)).start
}

export function nextAgreementPeriodStart(day: CivilDay): CivilDay {
  return addCivilDays(monthlyBounds(requireDay(day)).end, 1)
}

/** The next date of a retired template: a's month, but never later than the month after b's. */
export function agreementRetireNextDate(a: CivilDay, b: CivilDay): CivilDay {
  const start = agreementPeriodStart(a)
  const latest = nextAgreementPeriodStart(b)
  if (latest < start) return latest
  return start
}

export function legacyDueThisPeriod(a: CivilDay, b: CivilDay): boolean {
  return agreementPeriodStart(a) === agreementPeriodStart(b)
}

/** Every month, named by its first day, that a moment can belong to in some time zone. */
export function agreementPeriodStartsAround(moment: Date): CivilDay[] {
  if (Number.isNaN(moment.getTime())) return []
  const day = civilDay(moment.getUTCFullYear(), moment.getUTCMonth(), moment.getUTCDate())
  return [...new Set([-1, 0, 1].map((days) => monthlyBounds(addCivilDays(day, days)).start))]
}

/** Names the template of one agreement; `seq` counts the member's agreements. */
export function contributionAgreementTemplateIdParts(
  userId: string,
  spaceId: string,
  seq: number,
): IdParts {
  if (!Number.isSafeInteger(seq) || seq < 1) {
    throw new Error('contribution agreement: seq must be a positive integer')
  }
  return [CONTRIBUTION_AGREEMENT_TEMPLATE_KEY, ...memberParts(userId, spaceId), String(seq)]
}

/** Names one row of a month's contribution: its halves "p" and "s", or the "link" between them. */
export function contributionAgreementOccurrenceIdParts(
  userId: string,
  spaceId: string,
  day: CivilDay,
  role: string,
): IdParts {
  const member = memberParts(userId, spaceId)
  return [CONTRIBUTION_AGREEMENT_OCCURRENCE_KEY, ...member, agreementPeriodStart(day), role]
}

/** Reads the agreement from a member's row. */
export function contributionAgreementState(member: {
  contributionAmount: AmountMinor | null
  contributionCurrency: string | null
  contributionAnsweredAt?: Date | null
}): ContributionAgreementState {
  const { contributionAmount: amountMinor, contributionCurrency: currency } = member
  if (amountMinor === null || currency === null) {
    return { kind: 'unset', answered: Boolean(member.contributionAnsweredAt) }
  }
  return amountMinor === 0 ? { kind: 'none' } : { kind: 'amount', amountMinor, currency }
}

export function isRetireInvalidBody(body: unknown): boolean {
  return fieldOf(body, 'code') === RETIRE_INVALID
}

function requireDay(day: CivilDay): CivilDay {
  if (!isCivilDay(day)) throw new Error('contribution agreement: day is not YYYY-MM-DD')
  return day
}

/** Both ids in lower case, so that every device derives the same row ids. */
function memberParts(userId: string, spaceId: string): [string, string] {
  return [requireUuid(userId, 'userId'), requireUuid(spaceId, 'spaceId')]
}

function requireUuid(text: string, field: 'userId' | 'spaceId'): string {
  const id = text.toLowerCase()
  if (!/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/.test(id)) {
    throw new Error(`contribution agreement: ${field} is not a uuid`)
  }
  return id
}
