import { useState } from 'react'
import { useAutoRate } from '@/data/rates/useAutoRate'
import { appNow } from '@/i18n'
import type { CurrencyPair } from './currencyPair'
import { type Entry, isEntryChanged, openEntry, type Subject, settleEntry, sidesOf } from './entry'
import { type EntryData, type Reading, readEntry } from './reading'
import { nextStep, type Panel, panelApplies, type Step } from './steps'

export type EntryForm = Reading & {
  subject: Subject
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
  /** The amount has been opened before, so that its keypad goes on from the text. */
  amountSeen: boolean
}

/** What a form holds and what follows from it. `picksAccount` lets it choose the only account. */
export function useEntryForm(subject: Subject, data: EntryData, picksAccount: boolean): EntryForm {
  const { accounts, locale } = data
  const settled = (entry: Entry) => settleEntry(entry, accounts, picksAccount)

  const [opened] = useState(() => settled(openEntry(subject, accounts, appNow(), locale)))
  const [held, setEntry] = useState(opened)
  const entry = settled(held)
  if (entry !== held) setEntry(entry)

  const { account, cross } = sidesOf(entry, accounts)
  const { date } = entry
  const edited = subject.kind === 'edit' ? subject : null
  const rates = {
    main: useAutoRate({ from: account?.currency, to: data.mainCurrency, date }),
    cross: useAutoRate({ ...cross, date }),
    crossAtRecord: useAutoRate({ ...edited?.cross?.pair, date: edited?.row.date ?? date }),
    crossPair: cross,
  }
  const reading = readEntry(entry, subject, data, rates)

  const [panel, setPanel] = useState<Panel | null>(subject.kind === 'new' ? 'amount' : null)
  const [ratePair, setRatePair] = useState<CurrencyPair | null>(null)
  const [amountSeen, setAmountSeen] = useState(false)

  function show(next: Panel | null): void {
    if (panel === 'amount') setAmountSeen(true)
    // Once the rate is saved none is missing any more, and the panel must still know which it was.
    if (next === 'customRate') setRatePair(reading.missingRate)
    setPanel(next)
  }

  return {
    ...reading,
    subject,
    changed: isEntryChanged(opened, entry),
    change: (patch) => setEntry((current) => ({ ...current, ...patch })),
    // What is typed for a transfer is in its account's currency, whatever was typed before.
    typeAmount: (amount) =>
      setEntry((current) => ({
        ...current,
        amount,
        ...(current.type === 'transfer' && { amountCurrency: null }),
      })),
    panel: panel && panelApplies(panel, reading) ? panel : null,
    show,
    finish(step, patch) {
      // The last key may not be drawn yet.
      setEntry((current) => ({ ...current, ...patch }))
      const next = settled({ ...entry, ...patch })
      show(nextStep(step, readEntry(next, subject, data, rates)))
    },
    ratePair,
    amountSeen,
  }
}
