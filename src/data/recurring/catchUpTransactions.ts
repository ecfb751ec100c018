import {
  addCivilDays,
  type CivilDay,
  isStorableRateString,
  mainAmountRoundsToZero,
  type RRule,
} from '@/core'
import {
  epochCurrencyOf,
  findVisible,
  getAccountInScope,
  scopeOfRow,
  updateRow,
} from '../access/rules'
import { createTransaction, type NewTransaction, occurrenceRecorded } from '../access/transactions'
import { db } from '../database'
import { occurrenceDebit } from '../money/occurrenceInputs'
import { isoToLocalDate } from '../owner/days'
import { rateOn } from '../rates/resolve'
import type { DataHandle, RecurringTransactionRecord } from '../schema/records'
import { TemplateBlockedError } from './blocks'
import { count, dueOccurrences, type Outcome, type Turn } from './dueOccurrences'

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
  const mainCurrency = await epochCurrencyOf(scope)
  const { currency } = await getAccountInScope(accountId, scope)
  for (const { day, next } of dueOccurrences(turn, rule, start)) {
    const money = await moneyOn(day, template, currency, mainCurrency, now)
    const entry = { ...money, type, accountId, categoryId, note, date: isoToLocalDate(day) }
    count(turn, await postOccurrence(template.id, day, next, entry))
  }
}

type Money = Pick<NewTransaction, 'amount' | 'currency' | 'original' | 'fxRate' | 'rateEpoch'>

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
  return { amount, currency, original, fxRate, rateEpoch: mainCurrency }
}

const noRate = (message: string) => new TemplateBlockedError('no-rate', message)

/** Records one occurrence and moves the template past it, unless that has been done meanwhile. */
const postOccurrence = (
  templateId: string,
  day: CivilDay,
  next: CivilDay,
  entry: NewTransaction,
): Promise<Outcome> =>
  db.transaction().execute(async (tx) => {
    const template = await findVisible(tx, 'recurringTransactions', templateId)
    if (!template || template.nextDate > day) return { posted: false, advanced: false }
    const recorded = await isRecorded(tx, template, day)
    if (!recorded) {
      const scope = scopeOfRow(template)
      await createTransaction(entry, { tx, scope, recurringId: templateId, occurrenceDay: day })
    }
    await updateRow(tx, 'recurringTransactions', template, { nextDate: next })
    return { posted: !recorded, advanced: true }
  })

/** Whether the occurrence was posted, even if deleted since, or the user confirmed it that day. */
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
    .where('date', '>=', isoToLocalDate(day))
    .where('date', '<', isoToLocalDate(addCivilDays(day, 1)))
    .executeTakeFirst()
  return sameDay !== undefined
}
