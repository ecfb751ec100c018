import type { RateResolution } from '@/core'
import type { AccountRecord, CategoryRecord, TransactionRecord } from '@/data/schema/records'
import { localDayOf } from '@/i18n'
import { type CurrencyPair, pairOf } from './currencyPair'
import {
  type Entry,
  editOf,
  openEntry,
  renewEntry,
  type Subject,
  settleEntry,
  sidesOf,
} from './entry'
import { answerAmountAsk } from './questions'
import { type LookedUp, type Reading, readEntry } from './reading'

export const TODAY = new Date(2026, 2, 10, 12)
export const YESTERDAY = new Date(2026, 2, 9, 12)

/** Published rates by day and pair. */
const RATES: Record<string, string> = {
  '2026-03-10 EUR USD': '1.1',
  '2026-03-10 EUR GBP': '0.8',
  '2026-03-10 USD EUR': '0.9',
  '2026-03-09 EUR USD': '1.08',
  '2026-03-09 USD EUR': '0.92',
}

function lookedUp(pair: CurrencyPair | null, date: Date): LookedUp {
  const day = localDayOf(date)
  const rate = pair && RATES[`${day} ${pair.from} ${pair.to}`]
  const found: RateResolution = rate ? { kind: 'auto', rate, date: day } : { kind: 'missing' }
  return { pair, date, rate: pair && found }
}

export type TestScope = {
  accounts: readonly AccountRecord[]
  categories?: readonly CategoryRecord[]
}

/** A form without a screen, whose user changes one thing after the other. Its main currency is EUR. */
export class TestForm {
  readonly opened: Entry
  entry: Entry

  constructor(
    readonly scope: TestScope,
    readonly subject: Subject = { kind: 'new' },
  ) {
    this.opened = this.settled(openEntry(subject, scope.accounts, TODAY, 'en'))
    this.entry = this.opened
  }

  static edit(scope: TestScope, row: TransactionRecord): TestForm {
    return new TestForm(scope, editOf(row))
  }

  private settled(entry: Entry): Entry {
    const picksAccount = this.subject.kind === 'new'
    return settleEntry(entry, this.scope.accounts, { picksAccount, fixedType: null })
  }

  change(patch: Partial<Entry>): this {
    this.entry = this.settled({ ...this.entry, ...patch })
    return this
  }

  /** Answers the first question. */
  answer(answer: 'keep' | 'reenter'): this {
    const [ask] = this.read().asks
    if (!ask) throw new Error('no question is open')
    return this.change(answerAmountAsk(ask, answer, 'en').patch)
  }

  /** With `row`, the same changes made to the transaction as it is by now. */
  read(row?: TransactionRecord): Reading {
    const { entry, scope } = this
    const { account, cross } = sidesOf(entry, scope.accounts)
    const record = this.subject.kind === 'edit' ? this.subject.cross : null
    const data = { ...scope, categories: scope.categories ?? [], mainCurrency: 'EUR' }
    const rates = {
      main: lookedUp(pairOf(account?.currency, 'EUR'), entry.date),
      cross: lookedUp(cross, entry.date),
      crossAtRecord: lookedUp(record?.pair ?? null, YESTERDAY),
    }
    const read = (held: Entry, subject: Subject) =>
      readEntry(held, subject, { ...data, locale: 'en' }, rates)
    if (!row) return read(entry, this.subject)
    const renewed = renewEntry(row, this.opened, entry, scope.accounts, 'en')
    return read(this.settled(renewed.entry), renewed.subject)
  }
}
