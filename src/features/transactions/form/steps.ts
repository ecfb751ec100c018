import type { Reading } from './reading'

/** The parts of an entry that have to be filled, each in a panel of its own. */
export type Step = 'amount' | 'category' | 'account' | 'toAccount' | 'transferRate' | 'cross'

export type Panel = Step | 'currency' | 'customRate' | 'note'

const stepsOf = ({ entry, cross, transfer }: Reading): readonly Step[] =>
  entry.type === 'transfer'
    ? ['amount', 'account', 'toAccount', ...(transfer ? (['transferRate'] as const) : [])]
    : ['amount', 'category', 'account', ...(cross ? (['cross'] as const) : [])]

function isDone(step: Step, reading: Reading): boolean {
  switch (step) {
    case 'amount':
      return reading.entry.amount.trim() !== ''
    case 'category':
      return reading.category !== undefined
    case 'account':
      return reading.account !== undefined
    case 'toAccount':
      return reading.destination !== undefined && reading.destination !== reading.account
    case 'transferRate':
      return reading.entry.transferRate.trim() !== ''
    case 'cross':
      return reading.crossTerms !== null
  }
}

/** The next step that is still to be filled; null when the user is through. */
export function nextStep(finished: Step, reading: Reading): Step | null {
  const steps = stepsOf(reading)
  return steps.slice(steps.indexOf(finished) + 1).find((step) => !isDone(step, reading)) ?? null
}

/** Whether a panel has anything to ask of the entry as it is now. */
export function panelApplies(panel: Panel, { entry, cross, transfer }: Reading): boolean {
  switch (panel) {
    case 'category':
    case 'currency':
      return entry.type !== 'transfer'
    case 'toAccount':
      return entry.type === 'transfer'
    case 'transferRate':
      return transfer !== null
    case 'cross':
      return cross !== null
    default:
      return true
  }
}
