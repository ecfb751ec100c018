import { type AmountMinor, type CivilDay, isoDateSchema } from '@/core'
import { findVisible, getAccountInScope, mainCurrencyOfScope } from '../access/rules'
import { db } from '../database'
import { agreementOccurrenceInput } from '../money/occurrenceInputs'
import { rateOn } from '../rates/resolve'
import type { AccountRecord } from '../schema/records'
import { PERSONAL_SCOPE } from '../scope/scope'
import { createAgreementContribution, type NewAgreementContribution } from './agreementPairs'
import { liveAgreementTemplates } from './agreementTemplates'
import { myAgreementTerms, postableAmount } from './agreementTerms'

export type AgreementPostResult =
  | { ok: true; posted: boolean; advanced: boolean }
  /** `message` is for the log. */
  | { ok: false; reason: Refusal; message: string }

type Refusal = 'space-unavailable' | 'no-terms' | 'no-rate'

export type AgreementOccurrence = NewAgreementContribution & {
  /** The moment that the transactions get. */
  date: Date
  today: Date
  /** By default the template's. */
  accounts?: { fromAccountId: string; targetAccountId: string }
}

/** Posts what the owner has agreed to contribute for a month, whatever the template says. */
export async function postAgreementOccurrence(
  occurrence: AgreementOccurrence,
): Promise<AgreementPostResult> {
  const { templateId, spaceId, date, today } = occurrence
  const day = isoDateSchema.parse(occurrence.day)
  const accounts = occurrence.accounts ?? (await accountsOfTemplate(templateId, spaceId))
  if (!accounts) return refused('space-unavailable', 'шаблон договорённости не виден')
  const to = await findVisible(db, 'accounts', accounts.targetAccountId)
  if (to?.spaceId !== spaceId) {
    const message = 'счёт общего бюджета не виден: бюджет удалён, членства нет или счёт удалён'
    return refused('space-unavailable', message)
  }
  const from = await getAccountInScope(accounts.fromAccountId, PERSONAL_SCOPE)

  const budgetCurrency = await mainCurrencyOfScope({ kind: 'space', spaceId })
  const amount = postableAmount(await myAgreementTerms(spaceId), budgetCurrency)
  if (amount === null) return refused('no-terms', 'договорённости нет или сумма 0')
  const priced = await agreementInputFor({ amount, budgetCurrency, from, to, day, date, today })
  if (!priced.ok) return refused('no-rate', priced.message)

  return { ok: true, ...(await createAgreementContribution(priced.input, occurrence)) }
}

async function accountsOfTemplate(templateId: string, spaceId: string) {
  const template = await liveAgreementTemplates(db, spaceId)
    .where('id', '=', templateId)
    .executeTakeFirst()
  if (!template?.targetAccountId) return null
  return { fromAccountId: template.accountId, targetAccountId: template.targetAccountId }
}

const refused = (reason: Refusal, message: string): AgreementPostResult => ({
  ok: false,
  reason,
  message,
})

/** Turns an agreed amount into both halves of a contribution, at the rates of its day. */
export async function agreementInputFor(agreed: {
  amount: AmountMinor
  /** The currency of the space, in which amounts are agreed on. */
  budgetCurrency: string
  from: AccountRecord
  to: AccountRecord
  day: CivilDay
  date: Date
  today: Date
}) {
  const { amount, budgetCurrency, from, to, day, date, today } = agreed
  const rate = (source: string, target: string) => rateOn(source, target, day, today)
  const personalMain = await mainCurrencyOfScope(PERSONAL_SCOPE)
  return agreementOccurrenceInput({
    amount,
    budgetCurrency,
    from: { accountId: from.id, currency: from.currency },
    to: { accountId: to.id, currency: to.currency },
    budgetToFromRate: await rate(budgetCurrency, from.currency),
    budgetToTargetRate: await rate(budgetCurrency, to.currency),
    personalMain,
    fromMainRate: await rate(from.currency, personalMain),
    spaceMain: budgetCurrency,
    toMainRate: await rate(to.currency, budgetCurrency),
    date,
  })
}
