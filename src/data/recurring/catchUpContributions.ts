import type { CivilDay, RRule } from '@/core'
import { noonOfLocalDay } from '@/i18n'
import { getAccount } from '../access/accounts'
import {
  getAccountInScope,
  mainCurrencyOfScope,
  myLiveMembership,
  scopeOfRow,
} from '../access/rules'
import { agreementCheckpoint } from '../contributions/agreementCheckpoint'
import { postAgreementOccurrence } from '../contributions/agreementPosting'
import { createContributionOccurrence } from '../contributions/pairs'
import { sameCurrency } from '../money/mainCurrency'
import { contributionOccurrenceInput } from '../money/occurrenceInputs'
import { rateOn } from '../rates/resolve'
import type {
  AccountRecord,
  RecurringTransactionRecord,
  SpaceMemberRecord,
} from '../schema/records'
import { PERSONAL_SCOPE } from '../scope/scope'
import { TemplateBlockedError } from './blocks'
import { count, dueOccurrences, type Turn } from './dueOccurrences'
import { passOverDaysBeforeJoining } from './memberDays'

// ---- Contributions that the owner planned ----------------------------------------------------

/** Posts the due occurrences of a contribution to a space. */
export async function catchUpContribution(turn: Turn, rule: RRule, start: CivilDay): Promise<void> {
  const { template, now } = turn
  const { id, amount, note } = template
  const { account: to, joined } = await requireTarget(template)
  const from = await requireSource(template)
  const personalMain = await mainCurrencyOfScope(PERSONAL_SCOPE)
  const spaceMain = await mainCurrencyOfScope(scopeOfRow(to))

  const firstDay = await passOverDaysBeforeJoining(turn, rule, start, joined)
  for (const { day } of dueOccurrences(turn, rule, firstDay)) {
    const occurrence = contributionOccurrenceInput({
      amount,
      from: { accountId: from.id, currency: from.currency },
      to: { accountId: to.id, currency: to.currency },
      transferRate: await rateOn(from.currency, to.currency, day, now),
      personalMain,
      fromMainRate: await rateOn(from.currency, personalMain, day, now),
      spaceMain,
      toMainRate: await rateOn(to.currency, spaceMain, day, now),
      date: noonOfLocalDay(day),
      note,
    })
    if (!occurrence.ok) {
      throw new TemplateBlockedError('no-rate', `${occurrence.message} на ${day}`)
    }
    count(turn, await createContributionOccurrence(occurrence.input, id, day, template))
  }
}

async function requireTarget({
  targetAccountId,
}: RecurringTransactionRecord): Promise<{ account: AccountRecord; joined: SpaceMemberRecord }> {
  const account = targetAccountId === null ? null : await getAccount(targetAccountId)
  const joined = account?.spaceId ? await myLiveMembership(account.spaceId) : null
  if (account && joined) return { account, joined }
  throw new TemplateBlockedError(
    'space-unavailable',
    'счёт общего бюджета не виден: бюджет удалён, членства нет или счёт удалён',
  )
}

async function requireSource(template: RecurringTransactionRecord): Promise<AccountRecord> {
  const account = await getAccountInScope(template.accountId, PERSONAL_SCOPE)
  if (sameCurrency(template.currency, account.currency)) return account
  throw new TemplateBlockedError(
    'invalid-data',
    `валюта шаблона ${template.currency} не равна валюте счёта ${account.currency}`,
  )
}

// ---- Contributions that the members agreed on ------------------------------------------------

/**
 * Posts what the owner has agreed to give to a space each month. That may have ended since this
 * device was last connected, so the months wait until it has heard.
 */
export async function catchUpAgreement(
  turn: Turn,
  rule: RRule,
  start: CivilDay,
  spaceId: string,
): Promise<void> {
  if (!agreementCheckpoint.get()) return
  const joined = await myLiveMembership(spaceId)
  if (!joined) {
    throw new TemplateBlockedError(
      'space-unavailable',
      'общий бюджет договорённости не виден: бюджет удалён или членства нет',
    )
  }
  const firstDay = await passOverDaysBeforeJoining(turn, rule, start, joined)
  for (const { day } of dueOccurrences(turn, rule, firstDay)) {
    const result = await postAgreementOccurrence({
      templateId: turn.template.id,
      spaceId,
      day,
      date: noonOfLocalDay(day),
      today: turn.now,
      origin: 'engine',
      read: turn.template,
    })
    if (result.ok) count(turn, result)
    // Nothing is agreed on, so nothing is owed.
    else if (result.reason === 'no-terms') return
    else throw new TemplateBlockedError(result.reason, `${result.message} на ${day}`)
  }
}
