import {
  addCivilDays,
  type CivilDay,
  isDeterministicUuid,
  isStorableRateString,
  mainAmountRoundsToZero,
  type RRule,
} from '@/core'
import { noonOfLocalDay, startOfLocalDay } from '@/i18n'
import { requireUnchanged } from '../access/recurring'
import {
  getAccountInScope,
  mainCurrencyOfScope,
  myLiveMembership,
  scopeOfRow,
} from '../access/rules'
import { createTransaction, type NewTransaction, occurrenceRecorded } from '../access/transactions'
import { noteUnheard } from '../access/unheardPostings'
import { agreementCheckpoint } from '../contributions/agreementCheckpoint'
import { db } from '../database'
import { occurrenceDebit } from '../money/occurrenceInputs'
import { rateOn } from '../rates/resolve'
import type { DataHandle, RecurringTransactionRecord } from '../schema/records'
import { TemplateBlockedError } from './blocks'
import { count, dueOccurrences, type Outcome, type Turn } from './dueOccurrences'
import { moveOn, passOverDaysBeforeJoining } from './memberDays'

/** Posts the due occurrences of an income or expense. */
export async function catchUpTransactions(
  turn: Turn,
  rule: RRule,
  start: CivilDay,
  type: 'income' | 'expense',
): Promise<void> {
  const { template, now } = turn
  const { accountId, categoryId, note } = template
  const scope = scopeOfRow(template)
  const mainCurrency = await mainCurrencyOfScope(scope)
  const { currency } = await getAccountInScope(accountId, scope)
  const joined = scope.kind === 'space' ? await myLiveMembership(scope.spaceId) : null
  const firstDay = joined ? await passOverDaysBeforeJoining(turn, rule, start, joined) : start
  for (const { day, next } of dueOccurrences(turn, rule, firstDay)) {
    const money = await moneyOn(day, template, currency, mainCurrency, now)
    const entry = { ...money, type, accountId, categoryId, note, date: noonOfLocalDay(day) }
    count(turn, await postOccurrence(template, day, next, entry))
  }
}

type Money = Pick<NewTransaction, 'amount' | 'currency' | 'original' | 'fxRate' | 'pricedIn'>

/** The template's amount in its account's currency, with that day's rate into the main one. */
async function moneyOn(
  day: CivilDay,
  template: RecurringTransactionRecord,
  accountCurrency: string,
  mainCurrency: string,
  now: Date,
): Promise<Money> {
  const debit = occurrenceDebit({
    amount: template.amount,
    templateCurrency: template.currency,
    accountCurrency,
    crossRate: await rateOn(template.currency, accountCurrency, day, now),
  })
  if (!debit.ok) throw noRate(`${debit.message} на ${day}`)

  const { amount, currency, original } = debit
  const fxRate = await rateOn(currency, mainCurrency, day, now)
  const pair = `${currency} -> ${mainCurrency}`
  if (fxRate === null) throw noRate(`нет курса ${pair} на ${day}`)
  if (!isStorableRateString(fxRate)) {
    throw noRate(`курс ${fxRate} ${pair} не записывается в numeric`)
  }
  if (mainAmountRoundsToZero(amount, currency, mainCurrency, fxRate)) {
    throw noRate(`курс ${fxRate} ${pair} даёт amount_main 0 при сумме ${amount}`)
  }
  return { amount, currency, original, fxRate, pricedIn: mainCurrency }
}

const noRate = (message: string) => new TemplateBlockedError('no-rate', message)

/** Records one occurrence, unless that has been done meanwhile, and moves the template past it. */
const postOccurrence = (
  template: RecurringTransactionRecord,
  day: CivilDay,
  next: CivilDay,
  entry: NewTransaction,
): Promise<Outcome> =>
  db.transaction().execute(async (tx) => {
    const stored = await requireUnchanged(tx, template, day)
    const recorded = await isRecorded(tx, template, day)
    if (!recorded) {
      const occurrence = { recurringId: template.id, occurrenceDay: day, byItself: true }
      const scope = scopeOfRow(template)
      const posted = await createTransaction(entry, { tx, scope, ...occurrence })
      if (!agreementCheckpoint.get()) await noteUnheard(tx, posted, day)
    }
    await moveOn(tx, stored, next)
    return { posted: !recorded, advanced: true }
  })

/**
 * Whether the occurrence was posted, even if deleted since, or the user entered it by hand that day.
 * An entry with a derived id belongs to another day of the template, whatever its date is now.
 */
async function isRecorded(
  tx: DataHandle,
  { id, userId }: RecurringTransactionRecord,
  day: CivilDay,
): Promise<boolean> {
  if (await occurrenceRecorded(tx, id, day)) return true
  const sameDay = await tx
    .selectFrom('transactions')
    .select('id')
    .where('recurringId', '=', id)
    .where('userId', '=', userId)
    .where('deletedAt', 'is', null)
    .where('date', '>=', startOfLocalDay(day))
    .where('date', '<', startOfLocalDay(addCivilDays(day, 1)))
    .execute()
  return sameDay.some((entry) => !isDeterministicUuid(entry.id))
}
