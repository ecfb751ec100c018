import { z } from 'zod'
import { userSettingsSchema } from '@/core'
import { appNow } from '@/i18n'
import { db } from '../database'
import { mainCurrencyOf } from '../money/mainCurrency'
import { ownerId } from '../owner/owner'
import type { UserSettingsRecord } from '../schema/records'
import { activeScope } from '../scope/scope'
import { NotFoundError } from './errors'
import { moveEmptyCurrentPeriod } from './periodCurrency'
import { liveSpaceIds, nextUpdatedAt, ownMainCurrency, ownSettings } from './rules'

/** One row, or none while the account's data has not arrived. */
export const userSettingsQuery = () =>
  db.selectFrom('userSettings').selectAll().where(ownSettings()).where('deletedAt', 'is', null)

/** The main currency of a scope, as stored; none for a space that the owner has left. */
export const mainCurrencyQuery = (scope = activeScope.get()) =>
  scope.kind === 'space'
    ? db
        .selectFrom('spaces')
        .select('currency as mainCurrency')
        .where('id', '=', scope.spaceId)
        .where('deletedAt', 'is', null)
        .where('id', 'in', liveSpaceIds())
    : ownMainCurrency()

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
  const missing = () => new NotFoundError('user_settings', ownerId())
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
      await moveEmptyCurrentPeriod(tx, newCurrency, today)
    }
    return after
  })
}

/** Lets the month follow a main currency that was chosen on another device. */
export const followMainCurrency = (today = appNow()): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const settings = await ownMainCurrency(tx).executeTakeFirst()
    const mainCurrency = mainCurrencyOf(settings?.mainCurrency)
    if (mainCurrency) await moveEmptyCurrentPeriod(tx, mainCurrency, today)
  })
