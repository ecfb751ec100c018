import type { AmountMinor } from '@/core'
import { agreementPeriodPosted } from '@/data/contributions/agreementPairs'
import {
  findLegacyContributionTemplate,
  type LegacyTemplate,
  legacyAmountInBudget,
  transitionPostsThisMonth,
} from '@/data/contributions/agreementPrompt'
import { myAgreementTemplate } from '@/data/contributions/agreementTemplates'
import { myAgreementTerms } from '@/data/contributions/agreementTerms'
import type { RecurringTransactionRecord, SpaceRecord } from '@/data/schema/records'
import { localDayOf } from '@/i18n'
import { isFreshSpace } from './marks'
import { canChangeThisMonth } from './newMonth'

/** Why the user is asked: the space wants to know, or they change what they have agreed on. */
export type AgreementOccasion = 'ask' | 'transition' | 'pick-account' | 'edit' | 'new-month'

/** What the question depends on. */
export type AgreementFacts = {
  /** Posts what is agreed on already. */
  template: RecurringTransactionRecord | null
  /** A recurring contribution whose place the agreement takes. */
  legacy: LegacyTemplate | null
  /** The amount to start with; for an older repeat null when no rate leads to it. */
  amount: AmountMinor | null
  /** This month's contribution is in. */
  monthPosted: boolean
  /** That contribution may change with the amount. */
  canChangeMonth: boolean
  /** Whoever has just joined contributes from this month on. */
  startsThisMonth: boolean
}

/** When nothing can be found out, nothing more than the amount is asked for. */
export const NO_FACTS: AgreementFacts = {
  template: null,
  legacy: null,
  amount: null,
  monthPosted: true,
  canChangeMonth: false,
  startsThisMonth: false,
}

export async function readAgreementFacts(
  { id, currency }: SpaceRecord,
  occasion: AgreementOccasion,
  now: Date,
): Promise<AgreementFacts> {
  const template = await myAgreementTemplate(id)
  const replaces = occasion === 'transition' || !template
  const legacy = replaces ? await findLegacyContributionTemplate(id) : null
  return {
    template,
    legacy,
    amount: legacy
      ? await amountOfLegacy(legacy, currency, now)
      : ((await myAgreementTerms(id))?.amountMinor ?? null),
    monthPosted: await agreementPeriodPosted(id, localDayOf(now), legacy ? [legacy.id] : []),
    canChangeMonth: occasion === 'new-month' && (await canChangeThisMonth(id, now)),
    startsThisMonth: occasion === 'ask' && !legacy && (await isFreshSpace(id)),
  }
}

async function amountOfLegacy(legacy: LegacyTemplate, currency: string, now: Date) {
  const amount = await legacyAmountInBudget(legacy, currency, now)
  return amount.ok ? amount.minor : null
}

/** What the sheet shows besides the amount. */
export function agreementOffers(
  facts: AgreementFacts,
  occasion: AgreementOccasion,
  /** Null while none is typed. */
  amount: AmountMinor | null,
  now: Date,
) {
  const { template, legacy, monthPosted, canChangeMonth } = facts
  const isEdit = occasion === 'edit' || occasion === 'new-month'
  const asksForMonth = !isEdit && amount !== null && amount > 0
  // An older repeat that is still due this month posts when the agreement takes its place.
  const postsAnyway = legacy !== null && transitionPostsThisMonth(legacy, now)
  return {
    accounts: !template && !legacy,
    postThisMonth: asksForMonth && !monthPosted && !postsAnyway,
    monthPosted: asksForMonth && monthPosted,
    changeThisMonth: isEdit && canChangeMonth,
    cancel: isEdit,
    skip: !isEdit && !legacy,
  }
}
