import type { AgreementPostResult } from '@/data/contributions/agreementPosting'
import {
  type AgreementAnswer,
  type AgreementSaveResult,
  LegacyTemplateDueError,
  saveContributionAgreement,
} from '@/data/contributions/agreementSave'
import { runRecurringCatchUpOnce } from '@/data/recurring/runner'
import { appNow } from '@/i18n'
import { createStore } from '@/platform/store'
import { forgetFreshSpace } from './marks'

/** The answer is saved, but what it contributes this month could not be posted. */
export class MonthNotPostedError extends Error {
  override readonly name = 'MonthNotPostedError'

  constructor(readonly reason: Extract<AgreementPostResult, { ok: false }>['reason']) {
    super(`this month's agreed contribution is not posted: ${reason}`)
  }
}

/** Those whose sheet has been closed meanwhile too. */
export const answersInSaving = createStore<ReadonlySet<AgreementAnswer>>(new Set())

export async function saveAnswer(answer: AgreementAnswer): Promise<void> {
  answersInSaving.set(new Set(answersInSaving.get()).add(answer))
  try {
    const { postedThisMonth } = await saveOnceDueIsPosted(answer)
    await forgetFreshSpace(answer.spaceId)
    if (postedThisMonth?.ok === false) throw new MonthNotPostedError(postedThisMonth.reason)
  } finally {
    answersInSaving.set(new Set([...answersInSaving.get()].filter((other) => other !== answer)))
  }
}

/** An older repeat can't be replaced before it has posted what it owes. */
async function saveOnceDueIsPosted(answer: AgreementAnswer): Promise<AgreementSaveResult> {
  try {
    return await saveContributionAgreement(answer)
  } catch (error) {
    if (!(error instanceof LegacyTemplateDueError) || error.reason !== 'due') throw error
  }
  await runRecurringCatchUpOnce()
  return saveContributionAgreement({ ...answer, today: appNow() })
}
