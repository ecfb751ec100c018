import { createStore } from '@/platform/store'
import type { RemoteLoadResult } from '@/services'
import { loadPushPreferences } from '@/services/push'
import {
  allowPushReports,
  changeReports,
  inTurn,
  loadReportSettings,
  type ReportChange,
  type ReportOutcome,
  type ReportSettings,
} from '@/services/reports/subscriptions'

type ReportSettingsState = {
  load: { status: 'loading' } | RemoteLoadResult<ReportSettings>
  busy: boolean
  /** What there is to say about the last change. */
  notice: Exclude<ReportOutcome, 'done'> | null
  /** Tries the last change again. */
  retry: (() => void) | null
  /** Changes wait for the user to verify their address. */
  verifying: boolean
}

export type ReportSettingsModel = ReturnType<typeof createReportSettings>

/** The settings as one screen sees them. It makes one change at a time and drops what comes meanwhile. */
export function createReportSettings(withPush: boolean) {
  const state = createStore<ReportSettingsState>({
    load: { status: 'loading' },
    busy: false,
    notice: null,
    retry: null,
    verifying: false,
  })
  const set = (changes: Partial<ReportSettingsState>) => state.set({ ...state.get(), ...changes })

  /** Changes that wait for the verified address. A row waits only with its latest switch. */
  const parked = new Map<unknown, ReportChange>()
  let newestRead = 0

  async function read(): Promise<void> {
    newestRead += 1
    const own = newestRead
    const load = await loadReportSettings(withPush)
    if (own === newestRead) set({ load })
  }

  async function reload(): Promise<void> {
    set({ load: { status: 'loading' }, notice: null, retry: null })
    await read()
    replay()
  }

  async function run(change: ReportChange, row: unknown = change): Promise<void> {
    const { busy, load } = state.get()
    if (busy || load.status !== 'ready') return
    set({ busy: true, notice: null, retry: null })

    const { outcome, settings } = await changeReports(load.data, change)
    set({ load: { status: 'ready', data: settings }, notice: outcome === 'done' ? null : outcome })
    switch (outcome) {
      case 'done':
        // The address may have been verified elsewhere meanwhile.
        parked.delete(row)
        if (parked.size === 0) set({ verifying: false })
        break
      case 'email_not_verified':
        parked.set(row, change)
        set({ verifying: true })
        break
      case 'offline':
      case 'failed':
        set({ retry: () => run(change, row) })
        break
      case 'push_flag_failed':
        // The report itself is on.
        set({ retry: () => run(allowPushReports) })
        break
      case 'refreshed_exists':
      case 'refreshed_gone':
      case 'refreshed_off':
        await read()
    }
    set({ busy: false })
    replay()
  }

  /** Makes up for what was refused, as soon as the address is verified and nothing else runs. */
  function replay(): void {
    const { busy, load, verifying } = state.get()
    if (verifying || busy || load.status !== 'ready' || parked.size === 0) return
    const waiting = [...parked.values()]
    parked.clear()
    void run(inTurn(waiting))
  }

  return {
    state,
    /** The ways in which reports can come to this device. */
    channels: withPush ? (['email', 'push'] as const) : (['email'] as const),
    reload,
    run,

    verified(): void {
      set({ verifying: false })
      replay()
    },

    /** Notifications have a screen of their own, which may have changed them. */
    async readPushReports(): Promise<void> {
      if (!withPush || state.get().load.status !== 'ready') return
      const push = await loadPushPreferences()
      const { busy, load } = state.get()
      if (push.status !== 'ready' || busy || load.status !== 'ready') return
      set({ load: { ...load, data: { ...load.data, pushReports: push.data.reports } } })
    },
  }
}
