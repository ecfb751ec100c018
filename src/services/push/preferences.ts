import type { PushPreferences } from '@/core'
import { fetchPushPreferences, savePushPreferencesRequest } from '../api/dataApi'
import { act, load, type RemoteActionResult, type RemoteLoadResult } from '../request/results'

/** Which pushes the user wants, for a screen. */
export const loadPushPreferences = (): Promise<RemoteLoadResult<PushPreferences>> =>
  load('[push] настройки уведомлений не получены', fetchPushPreferences)

/** Saves them; gives what the service stored. */
export const savePushPreferences = (
  preferences: PushPreferences,
): Promise<RemoteActionResult<never, { status: 'done'; data: PushPreferences }>> =>
  act('[push] настройки уведомлений не сохранены', async () => ({
    status: 'done',
    data: await savePushPreferencesRequest(preferences),
  }))
