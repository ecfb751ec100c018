import { errorText } from '@/platform/errorText'
import { repeatingFlight } from '@/platform/singleFlight'
import { NotFoundError, UnknownCurrencyError } from '../access/errors'
import { liveSpaceIds, mainCurrencyOfScope } from '../access/rules'
import { db } from '../database'
import { isIntactTemplate } from '../money/intact'
import { ensureSpaceAccount } from '../seeding/seed'
import { agreementCheckpoint } from './agreementCheckpoint'
import {
  liveAgreementTemplates,
  mirrorAgreementAmount,
  softDeleteAgreementTemplate,
} from './agreementTemplates'
import { agreedAmount, myAgreementTerms, postableAmount } from './agreementTerms'

/** How many templates a reconcile changed, and the spaces whose agreement has none here. */
type AgreementReconcileSummary = {
  mirrored: number
  deleted: number
  needsTemplate: string[]
}

/**
 * Makes the owner's templates follow what they have agreed on, on whichever device. Null before the
 * checkpoint. A call during a run makes it run once more.
 */
export async function reconcileContributionAgreements(): Promise<AgreementReconcileSummary | null> {
  return agreementCheckpoint.get() ? reconcileAll() : null
}

const reconcileAll = repeatingFlight(async () => {
  // The sync may have stopped since the run was asked for.
  if (!agreementCheckpoint.get()) return null
  const spaces = await liveSpaces()
  for (const spaceId of spaces) await prepareAccount(spaceId)

  const summary: AgreementReconcileSummary = { mirrored: 0, deleted: 0, needsTemplate: [] }
  const templates = await liveAgreementTemplates(db).execute()
  // Spaces that the owner has left have templates to delete.
  const withTemplates = templates.flatMap(({ agreementSpaceId }) => agreementSpaceId ?? [])
  for (const spaceId of new Set([...spaces, ...withTemplates])) {
    const { mirrored, deleted, needsTemplate } = await reconcileSpace(spaceId)
    summary.mirrored += mirrored
    summary.deleted += deleted
    if (needsTemplate) summary.needsTemplate.push(spaceId)
  }
  return summary
})

async function liveSpaces(): Promise<string[]> {
  const memberships = await db
    .selectFrom('spaceMembers')
    .select('spaceId')
    .distinct()
    .where('spaceId', 'in', liveSpaceIds())
    .execute()
  return memberships.map(({ spaceId }) => spaceId)
}

async function prepareAccount(spaceId: string): Promise<void> {
  try {
    await ensureSpaceAccount(spaceId)
  } catch (error) {
    console.error(`[agreement] общий счёт не заведён: ${errorText(error)}`)
  }
}

type Reconciled = { mirrored: number; deleted: number; needsTemplate: boolean }

/** Leaves a space with one template that shows the agreed amount, or with none. */
export async function reconcileSpace(spaceId: string): Promise<Reconciled> {
  const templates = await liveAgreementTemplates(db, spaceId).execute()
  const terms = await myAgreementTerms(spaceId)
  const currency = terms && (await currencyOf(spaceId))
  const amount = currency && postableAmount(terms, currency)
  if (!currency || !amount) {
    // An agreement in the space's former currency posts nothing, but may be renewed.
    const inOtherCurrency = currency && agreedAmount(terms)
    const deleted = inOtherCurrency ? 0 : await deleteAll(templates)
    return { mirrored: 0, deleted, needsTemplate: false }
  }

  const newest = templates.pop()
  if (!newest) return { mirrored: 0, deleted: 0, needsTemplate: true }
  const deleted = await deleteAll(templates)
  // It can't tell what it shows; written over, it would take the place of its sound version.
  if (!isIntactTemplate(newest)) return { mirrored: 0, deleted, needsTemplate: false }
  const mirrored = (await mirrorAgreementAmount(newest, amount, currency)) ? 1 : 0
  return { mirrored, deleted, needsTemplate: false }
}

async function deleteAll(templates: readonly { id: string }[]): Promise<number> {
  for (const { id } of templates) await softDeleteAgreementTemplate(id)
  return templates.length
}

/** Null for a space that is gone, or whose currency this version doesn't know. */
async function currencyOf(spaceId: string): Promise<string | null> {
  try {
    return await mainCurrencyOfScope({ kind: 'space', spaceId })
  } catch (error) {
    if (error instanceof NotFoundError || error instanceof UnknownCurrencyError) return null
    throw error
  }
}
