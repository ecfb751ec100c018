import { useSyncExternalStore } from 'react'
import { ConfirmSheet } from './ConfirmSheet'
import { answerConfirm, pendingConfirm } from './confirmStore'

/** Draws the question that waits for an answer; the app mounts it once. */
export function ConfirmHost() {
  const request = useSyncExternalStore(
    pendingConfirm.subscribe,
    pendingConfirm.get,
    pendingConfirm.get,
  )
  return request && <ConfirmSheet {...request} onPress={answerConfirm} />
}
