import { z } from 'zod'
import { userSettingsSchema } from '@/core'
import { appNow } from '@/i18n'
import { db } from '../database'
import { userSettingsQuery } from '../live/queries/owner'
import { mainCurrencyOf } from '../money/mainCurrency'
import { currentUserId } from '../owner/owner'
import type { UserSettingsRecord } from '../schema/records'
import { moveEmptyCurrentPeriod } from './budget'
import { NotFoundError } from './errors'
import { nextUpdatedAt, ownSettings } from './rules'

const { mainCurrency, locale, timeFormat, dateFormat, weekStart } = userSettingsSchema.shape

const settingsPatchSchema = z
  .strictObject({ mainCurrency, locale, timeFormat, dateFormat, weekStart })
  .partial()
export type UserSettingsPatch = z.input<typeof settingsPatchSchema>

export const getUserSettings = async (): Promise<UserSettingsRecord | null> =>
  (await userSettingsQuery().executeTakeFirst()) ?? null

export async function updateUserSettings(
  patch: UserSettingsPatch,
  { today = appNow() }: { today?: Date } = {},
): Promise<UserSettingsRecord> {
  const changes = settingsPatchSchema.parse(patch)
  const missing = () => new NotFoundError('user_settings', currentUserId())
  return db.transaction().execute(async (tx) => {
    const before = await tx
      .selectFrom('userSettings')
      .select(['updatedAt', 'mainCurrency'])
      .where(ownSettings())
      .executeTakeFirstOrThrow(missing)
    const after = await tx
      .updateTable('userSettings')
      .set({ ...changes, updatedAt: nextUpdatedAt(before.updatedAt) })
      .where(ownSettings())
      .returningAll()
      .executeTakeFirstOrThrow(missing)

    const oldCurrency = mainCurrencyOf(before.mainCurrency)
    const newCurrency = mainCurrencyOf(after.mainCurrency)
    if (oldCurrency && newCurrency && oldCurrency !== newCurrency) {
      await moveEmptyCurrentPeriod(tx, oldCurrency, newCurrency, today)
    }
    return after
  })
}
