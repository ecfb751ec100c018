import type { PushPreferences } from '@/core'
import { createPromiseChain } from '@/platform/promiseChain'
import { createStore } from '@/platform/store'
import type { RemoteLoadResult } from '@/services'
import {
  enablePush,
  loadPushPreferences,
  pushPermission,
  savePushPreferences,
} from '@/services/push'

/** What the user can be notified of, in the order of the screen. */
export const NOTIFICATION_KINDS = ['newLogin', 'partnerSpend', 'recurring', 'reports'] as const

type State = {
  load: { status: 'loading' } | RemoteLoadResult<PushPreferences>
  /** Why the last choice could not be saved. */
  saveError: 'offline' | 'failed' | null
}

/** The user's choices as one screen sees them; they are kept by the service, not on the device. */
export function createPushPreferences() {
  const state = createStore<State>({ load: { status: 'loading' }, saveError: null })
  const set = (changes: Partial<State>) => state.set({ ...state.get(), ...changes })
  const inTurn = createPromiseChain()
  let saving = false

  /** Shows the choice at once, and takes it back when it can't be saved. */
  async function save(choice: Partial<PushPreferences>): Promise<void> {
    const { load } = state.get()
    if (load.status !== 'ready') return
    saving = true
    const data = { ...load.data, ...choice }
    set({ load: { status: 'ready', data }, saveError: null })
    const saved = await savePushPreferences(data)
    if (saved.status === 'done') set({ load: { status: 'ready', data: saved.data } })
    else set({ load, saveError: saved.status })
    saving = false
  }

  return {
    state,

    async reload(): Promise<void> {
      set({ load: { status: 'loading' } })
      set({ load: await loadPushPreferences() })
    },

    /** Ignored while another choice is being saved. */
    async choose(name: keyof PushPreferences, on: boolean): Promise<void> {
      if (saving) return
      if (on && name !== 'showAmounts') await askForPermission()
      // Other choices may have been made while the system asked; this one comes on top of them.
      await inTurn(() => save({ [name]: on }))
    },
  }
}

/** The choice holds whatever the answer: it is the account's, and this is only one device. */
async function askForPermission(): Promise<void> {
  const permission = pushPermission.get()
  if (permission === 'undetermined' || permission === 'denied') await enablePush()
}
