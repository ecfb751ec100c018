import { getUserSettings } from '@/data/access/settings'
import { powerSync } from '@/data/database'
import { bootResult, publishBootOutcome } from '@/data/owner/bootOutcome'
import { ensureSettingsForUser, localOwner } from '@/data/owner/owner'
import { restoreScopeOnBoot } from '@/data/spaces/openSpace'
import { armRecurringTriggers } from '../recurring/triggers'
import { completeLocalSetup } from './localSetup'

/** How long the first download may take before the log tells of it. */
const FIRST_DOWNLOAD_MS = 20_000

let latest = 0

/**
 * Sets the device up for an account once its data has arrived, however long that takes: before, no
 * one can tell what the account lacks. A newer run takes the place of an older one.
 */
export function scheduleAccountBootstrap(userId: string): void {
  latest += 1
  const run = latest
  // Meanwhile the device may come to belong to somebody else or to nobody.
  const isWanted = () => run === latest && localOwner.get() === userId
  bootstrap(userId, isWanted).catch((error: unknown) => {
    console.error('[bootstrap] засев после синхронизации не выполнен', error)
  })
}

async function bootstrap(userId: string, isWanted: () => boolean): Promise<void> {
  await firstDownload(userId, isWanted)
  if (!isWanted()) return

  const settings = (await ensureSettingsForUser(userId)) ?? (await getUserSettings())
  if (!settings || !isWanted()) return
  const seeded = await completeLocalSetup(settings.locale)
  console.info(
    seeded
      ? `[bootstrap] у аккаунта ${userId} данных не было - засеян стартовый набор`
      : `[bootstrap] данные аккаунта ${userId} на месте, засев не потребовался`,
  )
  await restoreScopeOnBoot()
  if (!isWanted()) return
  if (bootResult.get().outcome === 'awaiting-account') publishBootOutcome('local')
  armRecurringTriggers()
  console.info(`[bootstrap] бутстрап аккаунта ${userId} завершён`)
}

async function firstDownload(userId: string, isWanted: () => boolean): Promise<void> {
  const deadline = setTimeout(() => {
    if (!isWanted()) return
    console.warn(
      `[bootstrap] досев для аккаунта ${userId} отложен: ` +
        'сервер не ответил к сроку, локальные данные не заводим',
    )
  }, FIRST_DOWNLOAD_MS)
  await powerSync.waitForFirstSync()
  clearTimeout(deadline)
}
