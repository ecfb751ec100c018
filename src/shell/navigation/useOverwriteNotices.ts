import { useEffect, useEffectEvent, useState } from 'react'
import type { TransactionRecord } from '@/data/schema/records'
import {
  type OverwriteView,
  overwriteView,
  resolveArrivedRows,
  subscribeOverwrites,
} from '@/data/signals/overwriteNotices'

/** The edits that another device replaced, for a list of transactions; `rows` is what it shows. */
export function useOverwriteNotices(rows?: readonly TransactionRecord[]): OverwriteView {
  const [view, setView] = useState(overwriteView)
  const look = useEffectEvent(() => {
    if (rows) resolveArrivedRows(rows)
    setView(overwriteView())
  })
  useEffect(() => subscribeOverwrites(() => look()), [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: new rows may bring the awaited edits
  useEffect(() => look(), [rows])
  return view
}
