import { useFocusEffect } from 'expo-router'
import { useCallback, useState } from 'react'
import { DEFAULT_SUMMARY_PERIOD, type SummaryPeriodKind } from '@/core'

/** `offset` counts periods from the one that holds today. */
type Period = { kind: SummaryPeriodKind; offset: number }

const THIS_MONTH: Period = { kind: DEFAULT_SUMMARY_PERIOD, offset: 0 }

/** How to get to another period: one of another length is today's. */
export type PeriodSteps = {
  setKind: (kind: SummaryPeriodKind) => void
  prev: () => void
  next: () => void
}

/** The period that a screen shows; whoever comes back to the screen finds this month again. */
export function useSummaryPeriod(): [Period, PeriodSteps] {
  const [period, setPeriod] = useState(THIS_MONTH)
  useFocusEffect(useCallback(() => () => setPeriod(THIS_MONTH), []))
  const [steps] = useState((): PeriodSteps => {
    const move = (by: number) => () =>
      setPeriod(({ kind, offset }) => ({ kind, offset: offset + by }))
    return { setKind: (kind) => setPeriod({ kind, offset: 0 }), prev: move(-1), next: move(1) }
  })
  return [period, steps]
}
