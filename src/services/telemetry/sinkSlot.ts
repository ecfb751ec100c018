import { errorText } from '@/platform/errorText'

/** Holds at most one running sink, and only while it is wanted. */
type SinkSlot<Sink> = {
  sink(): Sink | null
  /** Says whether a sink is wanted; when one must first be made, `make` makes it. */
  want(wanted: boolean, make: () => Promise<Sink | null>, installed?: (sink: Sink) => void): void
}

export function createSinkSlot<Sink extends { stop(): void }>(): SinkSlot<Sink> {
  let running: Sink | null = null
  let loading = false
  let wanted = false

  async function load(make: () => Promise<Sink | null>, installed?: (sink: Sink) => void) {
    loading = true
    let made: Sink | null = null
    try {
      made = await make()
    } catch (error) {
      console.warn(`[telemetry] приёмник не создан: ${errorText(error)}`)
    }
    loading = false
    if (!made) return
    // Consent may have been withdrawn while the sink was being made.
    if (!wanted) return made.stop()
    running = made
    installed?.(made)
  }

  return {
    sink: () => running,
    want(nowWanted, make, installed) {
      wanted = nowWanted
      if (wanted) {
        if (!running && !loading) void load(make, installed)
        return
      }
      running?.stop()
      running = null
    },
  }
}
