import {
  agreementPeriodStart,
  type CivilDay,
  contributionAgreementOccurrenceIdParts,
  isoDateSchema,
  nextAgreementPeriodStart,
} from '@/core'
import { startOfLocalDay } from '@/i18n'
import { requireUnchanged } from '../access/recurring'
import { updateRow } from '../access/rules'
import { db } from '../database'
import type { ContributionInput } from '../money/occurrenceInputs'
import { deterministicId } from '../owner/ids'
import { ownerId } from '../owner/owner'
import type { DataHandle, RecurringTransactionRecord } from '../schema/records'
import { liveAgreementTemplates } from './agreementTemplates'
import { insertPair, pairPlaces } from './newPair'

/** The rows of a month's agreed contribution, and the link between them. */
type AgreementOccurrenceIds = { personal: string; shared: string; link: string }

/** The same on all devices, whatever day of the month is given: a month is contributed to once. */
export async function agreementOccurrenceIds(
  userId: string,
  spaceId: string,
  day: CivilDay,
): Promise<AgreementOccurrenceIds> {
  const idOf = (role: string) =>
    deterministicId(contributionAgreementOccurrenceIdParts(userId, spaceId, day, role))
  return { personal: await idOf('p'), shared: await idOf('s'), link: await idOf('link') }
}

/** A month in which the owner contributes to a space. */
type Period = {
  spaceId: string
  /** Any day of the month. */
  day: CivilDay
  /** Older templates whose contributions count as this agreement's. */
  extraLineage?: readonly string[]
}

export type NewAgreementContribution = Period & {
  templateId: string
  /** Who posted it: the user from the agreement's sheet, or the app by itself. */
  origin: 'engine' | 'sheet'
  /** The template as a pass has read it: nothing is posted if that has changed. */
  read?: RecurringTransactionRecord
}

/** Records a month's agreed contribution, unless it is or was there, and moves its template on. */
export async function createAgreementContribution(
  input: ContributionInput,
  { templateId, origin, read, ...period }: NewAgreementContribution,
): Promise<{ posted: boolean; advanced: boolean }> {
  const { spaceId } = period
  const day = isoDateSchema.parse(period.day)
  const places = await pairPlaces(input, spaceId)
  const ids = await agreementOccurrenceIds(ownerId(), spaceId, day)
  // All devices write the same rows for a month, so what was typed on one of them stays out.
  const agreed = { ...input, note: null }
  return db.transaction().execute(async (tx) => {
    if (read) await requireUnchanged(tx, read, day)
    const posted = !(await periodPosted(tx, ids, period))
    if (posted) {
      await insertPair(tx, agreed, {
        ...places,
        contributionId: ids.link,
        personal: { recurringId: templateId, id: ids.personal },
        shared: { id: ids.shared },
        agreementOrigin: origin,
        byItself: read !== undefined,
      })
    }
    return { posted, advanced: await advancePast(tx, templateId, spaceId, day) }
  })
}

/** Whether the owner has contributed to the space for this month; a deleted contribution counts. */
export async function agreementPeriodPosted(
  spaceId: string,
  day: CivilDay,
  extraLineage: readonly string[] = [],
): Promise<boolean> {
  const ids = await agreementOccurrenceIds(ownerId(), spaceId, day)
  return periodPosted(db, ids, { spaceId, day, extraLineage })
}

async function periodPosted(
  handle: DataHandle,
  ids: AgreementOccurrenceIds,
  { spaceId, day, extraLineage = [] }: Period,
): Promise<boolean> {
  const templates = handle
    .selectFrom('recurringTransactions')
    .select('id')
    .where('userId', '=', ownerId())
    .where('agreementSpaceId', '=', spaceId)
  const row = await handle
    .selectFrom('transactions')
    .select('id')
    .where('userId', '=', ownerId())
    .where((is) =>
      is.or([
        is('id', 'in', [ids.personal, ids.shared]),
        is.and([
          is.or([is('recurringId', 'in', templates), is('recurringId', 'in', extraLineage)]),
          is('date', '>=', startOfLocalDay(agreementPeriodStart(day))),
          is('date', '<', startOfLocalDay(nextAgreementPeriodStart(day))),
        ]),
      ]),
    )
    .limit(1)
    .executeTakeFirst()
  return row !== undefined
}

/** False when the template is gone, or has left this month already. */
async function advancePast(
  tx: DataHandle,
  templateId: string,
  spaceId: string,
  day: CivilDay,
): Promise<boolean> {
  const template = await liveAgreementTemplates(tx, spaceId)
    .where('id', '=', templateId)
    .executeTakeFirst()
  if (!template || template.nextDate > day) return false
  await updateRow(tx, 'recurringTransactions', template, {
    nextDate: nextAgreementPeriodStart(day),
  })
  return true
}
