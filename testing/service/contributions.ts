import {
  agreementRetireNextDate,
  CONTRIBUTION_AGREEMENT_RRULE,
  contributionAgreementTemplateIdParts,
  RETIRE_INVALID,
  SPACE_PATHS,
  spaceContributionResponseSchema,
  spaceContributionSchema,
} from '@/core'
import type { Backend } from './backend'
import { ID, type Route, refuse, refuseSaying } from './endpoints'
import { derivedId, freshTimestamps, type Row } from './rows'
import { memberOf } from './spaces'

/** What members agree to pay into their space every month. */
export function contributionRoutes({ rows, signedIn }: Backend): Route[] {
  /** An own repeat that pays into the space without an agreement. */
  function olderRepeat(templateId: string, userId: string, spaceId: string): Row {
    const template = rows.get('recurring_transactions', templateId)
    const target = rows.get('accounts', String(template?.target_account_id))
    const fits =
      template?.user_id === userId &&
      !template.deleted_at &&
      !template.agreement_space_id &&
      target?.space_id === spaceId
    return template && fits ? template : refuse(409, RETIRE_INVALID)
  }

  return [
    signedIn('PUT', SPACE_PATHS.contribution(ID), {
      takes: spaceContributionSchema,
      gives: spaceContributionResponseSchema,
      does(terms, { account }, { ids: [spaceId = ''] }) {
        const member = memberOf(rows, spaceId, account.id) ?? refuseSaying(404, 'space not found')
        const { amountMinor, retireTemplateId } = terms
        const retired = retireTemplateId && olderRepeat(retireTemplateId, account.id, spaceId)
        const startsAnew = Boolean(amountMinor) && (terms.newGeneration || Boolean(retired))
        const seq = Number(member.contribution_seq) + (startsAnew ? 1 : 0)
        const currency = amountMinor === null ? null : terms.currency.toUpperCase()
        const answeredAt = new Date().toISOString()
        rows.patch('space_members', member, {
          contribution_amount: amountMinor,
          contribution_currency: currency,
          contribution_answered_at: answeredAt,
          contribution_seq: seq,
        })

        if (retired) {
          const { created_at, ...changed } = freshTimestamps()
          rows.patch('recurring_transactions', retired, { deleted_at: created_at })
          if (amountMinor) {
            const today = terms.localDay ?? created_at.slice(0, 10)
            rows.put('recurring_transactions', {
              ...retired,
              id: derivedId(contributionAgreementTemplateIdParts(account.id, spaceId, seq)),
              amount: amountMinor,
              currency,
              rrule: CONTRIBUTION_AGREEMENT_RRULE,
              next_date: agreementRetireNextDate(String(retired.next_date), today),
              auto_post: 1,
              agreement_space_id: spaceId,
              created_at,
              ...changed,
            })
          }
        }
        const userId = account.id
        return { spaceId, userId, amountMinor, currency, answeredAt, contributionSeq: seq }
      },
    }),
  ]
}
