import type { RateResolution } from '@/core'
import type { AccountRecord, CategoryRecord, TransactionRecord } from '@/data/schema/records'
import { localDayOf } from '@/i18n'
import { crossRecordOf } from './crossCharge'
import type { CurrencyPair } from './currencyPair'
import { type Entry, openEntry, type Subject, settleEntry, sidesOf } from './entry'
import { answerAmountAsk } from './questions'
import { type Reading, readEntry } from './reading'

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

function autoRate({ from, to }: CurrencyPair, moment: Date): RateResolution {
  const date = localDayOf(moment)
  const rate = RATES[`${date} ${from} ${to}`]
  return rate ? { kind: 'auto', rate, date } : { kind: 'missing' }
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
    return new TestForm(scope, { kind: 'edit', row, cross: crossRecordOf(row) })
  }

  private settled(entry: Entry): Entry {
    return settleEntry(entry, this.scope.accounts, this.subject.kind === 'new')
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

  read(): Reading {
    const { subject, entry, scope } = this
    const { account, cross } = sidesOf(entry, scope.accounts)
    const record = subject.kind === 'edit' ? subject.cross : null
    const data = { ...scope, categories: scope.categories ?? [], mainCurrency: 'EUR' }
    return readEntry(
      entry,
      subject,
      { ...data, locale: 'en' },
      {
        main: account ? autoRate({ from: account.currency, to: 'EUR' }, entry.date) : null,
        cross: cross && autoRate(cross, entry.date),
        crossAtRecord: record && autoRate(record.pair, YESTERDAY),
        crossPair: cross,
      },
    )
  }
}
