import type { AmountMinor, SpaceContributionResponse } from '@/core'
import { myLiveMembership } from '../access/rules'
import { sameCurrency } from '../money/mainCurrency'
import type { SpaceMemberRecord } from '../schema/records'
import { parseSyncTimestamp } from '../schema/timestamps'

/** What the owner has agreed to contribute to a space every month. */
type AgreementTerms = {
  spaceId: string
  /** 0 for nothing; null while there is no agreement. */
  amountMinor: AmountMinor | null
  currency: string | null
  /** The owner has been asked, and has answered or skipped the question. */
  answered: boolean
  /** Which of the owner's agreements with the space this is; 0 before the first. */
  seq: number
}

/** The service's newest replies, until the owner's changed membership arrives by sync. */
const replies = new Map<string, SpaceContributionResponse>()

const keyOf = (userId: string, spaceId: string): string => `${userId}:${spaceId}`

export function rememberAnswer(reply: SpaceContributionResponse): void {
  replies.set(keyOf(reply.userId, reply.spaceId), reply)
}

/** Null for a space that the owner is no member of. */
export async function myAgreementTerms(spaceId: string): Promise<AgreementTerms | null> {
  const member = await myLiveMembership(spaceId)
  if (!member) return null

  const reply = replyTo(member)
  const seq = Math.max(member.contributionSeq, reply?.contributionSeq ?? 0)
  const answeredAt = member.contributionAnsweredAt
  if (reply && (!answeredAt || momentOf(reply) > answeredAt.getTime())) {
    const { amountMinor, currency } = reply
    return { spaceId, amountMinor, currency, answered: true, seq }
  }
  return {
    spaceId,
    amountMinor: member.contributionAmount,
    currency: member.contributionCurrency,
    answered: answeredAt !== null,
    seq,
  }
}

/** Whoever comes back to a space is asked anew: what they answered before they joined is over. */
function replyTo({ userId, spaceId, joinedAt }: SpaceMemberRecord) {
  const reply = replies.get(keyOf(userId, spaceId))
  return reply && parseSyncTimestamp(reply.answeredAt) < joinedAt ? undefined : reply
}

/** A reply of unknown age gives way to any answer that a membership shows. */
const momentOf = ({ answeredAt }: SpaceContributionResponse): number =>
  parseSyncTimestamp(answeredAt).getTime() || 0

/** The amount to post in the space's currency; null when none was agreed on in it. */
export function postableAmount(
  terms: AgreementTerms | null,
  budgetCurrency: string,
): AmountMinor | null {
  const amount = agreedAmount(terms)
  const inBudget = terms?.currency && sameCurrency(terms.currency, budgetCurrency)
  return inBudget ? amount : null
}

/** What was agreed on, in whatever currency; null for nothing. */
export function agreedAmount(terms: AgreementTerms | null): AmountMinor | null {
  const amount = terms?.amountMinor ?? 0
  return amount > 0 ? amount : null
}
