import { useRef, useState } from 'react'
import { inOnePiece } from '@/platform/inOnePiece'

type Refused<Result> = Exclude<Result, { status: 'done' }>

const isRefused = <Result extends { status: string }>(result: Result): result is Refused<Result> =>
  result.status !== 'done'

/**
 * How a screen has the service change something: one attempt at a time, whose refusal stays known
 * until the next one or until `forget`.
 */
export function useRemoteAction<Result extends { status: string }>() {
  const running = useRef(false)
  const [busy, setBusy] = useState(false)
  const [refusal, setRefusal] = useState<Refused<Result> | null>(null)

  /** Gives what came of the attempt, or nothing when another one still runs. */
  async function run<Own extends Result>(attempt: () => Promise<Own>): Promise<Own | undefined> {
    if (running.current) return undefined
    running.current = true
    setBusy(true)
    setRefusal(null)
    const result = await inOnePiece(attempt)
    running.current = false
    setBusy(false)
    if (isRefused<Result>(result)) setRefusal(result)
    return result
  }

  return { busy, refusal, run, forget: () => setRefusal(null) }
}
