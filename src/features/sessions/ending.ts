import type { Translate } from '@/i18n'
import {
  endOtherSessions,
  endSession,
  loadSessions,
  type ReauthProof,
  type RemoteActionResult,
  type SessionRefusal,
  withSecondLook,
} from '@/services'
import { rateLimitText } from '../identity/errorTexts'
import type { SessionRow } from './sessionRow'

/** What the user wants to end: one session, or all but this device's. */
export type Ending = { kind: 'one'; row: SessionRow } | { kind: 'others'; count: number }

export type Result = RemoteActionResult<SessionRefusal>

export const end = (ending: Ending, proof: ReauthProof): Promise<Result> =>
  withSecondLook<Result>(
    ending.kind === 'one' ? endSession(ending.row.id, proof) : endOtherSessions(proof),
    async () => {
      const left = await loadSessions()
      if (left.status !== 'ready') return null
      const lives = left.data.some(({ id, current }) =>
        ending.kind === 'one' ? id === ending.row.id : !current,
      )
      return lives ? null : { status: 'done' }
    },
  )

/** The refusal in words; null when it shows where the proof is given. */
export function refusalNotice(
  refusal: Exclude<Result, { status: 'done' }>,
  t: Translate,
): string | null {
  switch (refusal.status) {
    case 'limited':
      return rateLimitText(refusal.retryAfterSec, t)
    case 'offline':
      return t('sessions.actionOffline')
    case 'failed':
      return t('sessions.actionFailed')
    default:
      return null
  }
}
