import type { Insertable } from 'kysely'
import { defaultLocale, defaultMainCurrency } from '@/core'
import { preferredLocales } from '@/platform/deviceLocales'
import { randomUuid } from '@/platform/random'
import { createStore } from '@/platform/store'
import { db } from '../database'
import type { DataHandle, KavroTables, UserSettingsRecord } from '../schema/records'
import { newUpdatedAt } from './clock'
import { deviceCurrency } from './deviceCurrency'

/** The user whose data this device holds, with their settings. */
type LocalOwner = { userId: string; settings: UserSettingsRecord }

/** More than one user's settings are here, and no session says whose data this is. */
export class AmbiguousLocalOwnerError extends Error {
  override readonly name = 'AmbiguousLocalOwnerError'

  constructor(readonly owners: string[]) {
    super(`local owner is ambiguous: ${owners.join(', ')}`)
  }
}

/** The owner's id, or null while it is unknown. */
export const localOwner = createStore<string | null>(null)
let resolution: Promise<LocalOwner> | null = null

/** The owner's id, for code that only runs once there is one. */
export function ownerId(): string {
  const id = localOwner.get()
  if (id === null) {
    throw new Error('the owner is not known yet: call ensureOwner() at the start')
  }
  return id
}

/** Finds out whose data this is without a session; a new device gets a new owner. */
export function ensureOwner(): Promise<LocalOwner> {
  if (resolution) return resolution
  const run = resolveOwner().then(
    (found) => {
      if (resolution === run) localOwner.set(found.userId)
      return found
    },
    (error) => {
      if (resolution === run) forgetOwner()
      throw error
    },
  )
  resolution = run
  return run
}

function resolveOwner(): Promise<LocalOwner> {
  return db.transaction().execute(async (tx) => {
    const [first, second] = await tx.selectFrom('userSettings').selectAll().limit(2).execute()
    if (first && second) throw new AmbiguousLocalOwnerError([first.userId, second.userId])
    const settings =
      first ??
      (await tx
        .insertInto('userSettings')
        .values(newSettings(randomUuid()))
        .returningAll()
        .executeTakeFirstOrThrow())
    localOwner.set(settings.userId)
    return { userId: settings.userId, settings }
  })
}

/** Gives a signed-in user the settings row they lack; null when they have one. */
export function ensureSettingsForUser(userId: string): Promise<UserSettingsRecord | null> {
  return db.transaction().execute(async (tx) => {
    if (await hasSettings(userId, tx)) return null
    const settings = await tx
      .insertInto('userSettings')
      .values(newSettings(userId))
      .returningAll()
      .executeTakeFirstOrThrow()
    localOwner.set(userId)
    return settings
  })
}

function newSettings(userId: string): Insertable<KavroTables['userSettings']> {
  const [locale] = preferredLocales()
  return {
    id: userId,
    userId,
    mainCurrency: defaultMainCurrency(deviceCurrency(locale)),
    locale: defaultLocale(locale?.languageTag),
    createdAt: new Date(),
    updatedAt: newUpdatedAt(),
  }
}

/** Forgets the owner; the next `ensureOwner` looks again. */
export function forgetOwner(): void {
  resolution = null
  localOwner.set(null)
}

/** Whether this user's settings are on this device, deleted or not. */
export async function hasSettings(userId: string, handle: DataHandle = db): Promise<boolean> {
  const row = await handle
    .selectFrom('userSettings')
    .select('id')
    .where('userId', '=', userId)
    .executeTakeFirst()
  return row !== undefined
}

/** Someone outside `knownIds` whose settings are on this device, or null. */
export async function foreignOwner(knownIds: readonly string[]): Promise<string | null> {
  const row = await db
    .selectFrom('userSettings')
    .select('userId')
    .$if(knownIds.length > 0, (query) => query.where('userId', 'not in', knownIds))
    .limit(1)
    .executeTakeFirst()
  return row?.userId ?? null
}
