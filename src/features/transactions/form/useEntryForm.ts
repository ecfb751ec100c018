import { type RefObject, useRef, useState } from 'react'
import { lookUpRate, mayTakeLong } from '@/data/rates/resolve'
import { retryRates, useAutoRate } from '@/data/rates/useAutoRate'
import type { TransactionRecord } from '@/data/schema/records'
import { appNow } from '@/i18n'
import { useNewDay } from '@/shell/leaving/useNewDay'
import type { OwnRate } from '@/ui/fields/CustomRatePanel'
import { type CurrencyPair, pairOf } from './currencyPair'
import {
  type Entry,
  type EntryRules,
  isEntryChanged,
  openEntry,
  renewEntry,
  type Subject,
  settleEntry,
  sidesOf,
} from './entry'
import { type EntryData, type EntryRates, type LookedUp, type Reading, readEntry } from './reading'
import { nextStep, type Panel, panelApplies, type Step } from './steps'

export type EntryForm = Reading & {
  /** Something would be lost by leaving. */
  changed: boolean
  /** Takes over what the user has changed. */
  change: (patch: Partial<Entry>) => void
  typeAmount: (text: string) => void
  panel: Panel | null
  show: (panel: Panel | null) => void
  /** Takes over what finishes a step, and goes on to the next that is empty. */
  finish: (step: Step, patch?: Partial<Entry>) => void
  /** The currencies for which the user sets a rate of their own. */
  ratePair: CurrencyPair | null
  ownRate: RefObject<OwnRate | null>
  /** The amount has been opened before, so that its keypad goes on from the text. */
  amountSeen: boolean
  rates: EntryRates
  /** Asks for the rates once more: the user may have set one, or be online again. */
  lookUpRates: () => Promise<EntryRates>
  /** The same changes at other rates, or made to the transaction as it is by now. */
  readAt: (rates: EntryRates, row?: TransactionRecord) => Reading
}

/** What a form holds and what follows from it. */
export function useEntryForm(subject: Subject, data: EntryData, rules: EntryRules): EntryForm {
  const { accounts, locale } = data
  const settled = (entry: Entry) => settleEntry(entry, accounts, rules)

  const openNow = () => settled(openEntry(subject, accounts, appNow(), locale))
  const [opened, setOpened] = useState(openNow)
  const [held, setEntry] = useState(opened)
  const entry = settled(held)
  if (entry !== held) setEntry(entry)
  const changed = isEntryChanged(opened, entry)
  useNewDay(subject.kind === 'new' && !changed, () => {
    const anew = openNow()
    setOpened(anew)
    setEntry(anew)
  })

  const { account, cross } = sidesOf(entry, accounts)
  const { date } = entry
  const edited = subject.kind === 'edit' ? subject : null
  const rates = {
    main: useLookUp(pairOf(account?.currency, data.mainCurrency), date),
    cross: useLookUp(cross, date),
    crossAtRecord: useLookUp(edited?.cross?.pair ?? null, edited?.row.date ?? date),
  }
  const reading = readEntry(entry, subject, data, rates)

  const [panel, setPanel] = useState<Panel | null>(subject.kind === 'new' ? 'amount' : null)
  const [finished, setFinished] = useState<Step | null>(null)
  const [ratePair, setRatePair] = useState<CurrencyPair | null>(null)
  const ownRate = useRef<OwnRate>(null)
  const [amountSeen, setAmountSeen] = useState(false)

  function show(next: Panel | null): void {
    if (panel === 'amount') setAmountSeen(true)
    // Once the rate is saved none is missing any more, and the panel must still know which it was.
    if (next === 'customRate') setRatePair(reading.missingRate)
    setFinished(null)
    setPanel(next)
  }

  if (finished) {
    const next = nextStep(finished, reading)
    // The user is asked for a rate only once it is known that there is none, and not at all when
    // that takes long: by then they are busy with something else, and the form tells.
    if (next !== 'cross' || !cross || !reading.crossPending) show(next)
    else if (mayTakeLong(cross, date)) show(null)
  } else if (panel && !panelApplies(panel, reading)) show(null)

  return {
    ...reading,
    changed,
    change: (patch) => setEntry((current) => ({ ...current, ...patch })),
    // What is typed for a transfer is in its account's currency, whatever was typed before.
    typeAmount: (amount) =>
      setEntry((current) => ({
        ...current,
        amount,
        ...(current.type === 'transfer' && { amountCurrency: null }),
      })),
    panel: finished ? null : panel,
    show,
    finish(step, patch) {
      // The last key may not be drawn yet.
      setEntry((current) => ({ ...current, ...patch }))
      setFinished(step)
    },
    ratePair,
    ownRate,
    amountSeen,
    rates,
    async lookUpRates() {
      const [main, crossNow, crossAtRecord] = await Promise.all([
        lookUp(rates.main),
        lookUp(rates.cross),
        lookUp(rates.crossAtRecord),
      ])
      retryRates()
      return { main, cross: crossNow, crossAtRecord }
    },
    readAt(at, row) {
      if (!row) return readEntry(entry, subject, data, at)
      const renewed = renewEntry(row, opened, entry, accounts, locale)
      return readEntry(settled(renewed.entry), renewed.subject, data, at)
    },
  }
}

const useLookUp = (pair: CurrencyPair | null, date: Date): LookedUp => ({
  pair,
  date,
  rate: useAutoRate({ ...pair, date }),
})

const lookUp = async ({ pair, date }: LookedUp): Promise<LookedUp> => ({
  pair,
  date,
  rate: pair && (await lookUpRate(pair, date)),
})
