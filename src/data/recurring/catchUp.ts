import { type CivilDay, parseRRule, postingStartDay } from '@/core'
import { localDayOf } from '@/i18n'
import { TemplateChangedError } from '../access/errors'
import { listRecurringTemplatesToPost } from '../access/recurring'
import { myLiveMembership } from '../access/rules'
import { getUserSettings } from '../access/settings'
import { agreementCheckpoint } from '../contributions/agreementCheckpoint'
import type { RecurringTransactionRecord } from '../schema/records'
import { blockOf, logBlocks, type RecurringBlock, TemplateBlockedError } from './blocks'
import { catchUpAgreement, catchUpContribution } from './catchUpContributions'
import { catchUpTransactions } from './catchUpTransactions'
import type { Turn } from './dueOccurrences'
import { passOverDaysBeforeJoining } from './memberDays'
import { templateEditQueued } from './queuedEdits'
import { takeBackCancelled } from './takeBack'

/** What a pass did. */
export type CatchUpResult = {
  posted: number
  /** How often a template moved on to its next occurrence. */
  advanced: number
  /** False when the owner's settings have not arrived, so that nothing could be posted. */
  completed: boolean
  blocked: RecurringBlock[]
}

/** The templates that have come due, the longest first. */
async function dueTemplates(today: CivilDay): Promise<RecurringTransactionRecord[]> {
  const templates = await listRecurringTemplatesToPost()
  return templates.filter(({ nextDate }) => nextDate <= today)
}

/** Whether a pass would have anything to post. */
export const isAnythingDue = async (now: Date): Promise<boolean> =>
  (await dueTemplates(localDayOf(now))).some(({ autoPost }) => autoPost)

/** Posts all that the owner's automatic templates owe up to today. */
export async function runRecurringCatchUp(now: Date): Promise<CatchUpResult> {
  const result: CatchUpResult = { posted: 0, advanced: 0, completed: false, blocked: [] }
  if (!(await getUserSettings())) return result
  if (agreementCheckpoint.get()) await takeBackCancelled()

  const today = localDayOf(now)
  for (const template of await dueTemplates(today)) {
    const turn: Turn = { template, now, today, day: template.nextDate, posted: 0, advanced: 0 }
    try {
      await (template.autoPost ? catchUpTemplate(turn) : catchUpReminder(turn))
    } catch (error) {
      if (!(error instanceof TemplateChangedError)) {
        const block = blockOf(error, template.id, turn.day)
        // A reminder posts nothing that could be missed.
        if (template.autoPost) result.blocked.push(block)
      }
    }
    result.posted += turn.posted
    result.advanced += turn.advanced
  }
  logBlocks(result.blocked)
  return { ...result, completed: true }
}

/** Leaves to the user what a reminder is due for, but not what they don't owe. */
async function catchUpReminder(turn: Turn): Promise<void> {
  const { spaceId, nextDate, rrule } = turn.template
  const joined = spaceId === null ? null : await myLiveMembership(spaceId)
  if (!joined || (await templateEditQueued(turn.template))) return
  await passOverDaysBeforeJoining(turn, parseRRule(rrule), nextDate, joined)
}

async function catchUpTemplate(turn: Turn): Promise<void> {
  const { template, today } = turn
  if (await templateEditQueued(template)) {
    throw new TemplateBlockedError(
      'pending-edit',
      'правка шаблона в очереди выгрузки, проводка ждёт её',
    )
  }
  const rule = parseRRule(template.rrule)
  const start = postingStartDay(rule, template, today)
  const { type, agreementSpaceId } = template
  if (type !== 'contribution') return catchUpTransactions(turn, rule, start, type)
  return agreementSpaceId === null
    ? catchUpContribution(turn, rule, start)
    : catchUpAgreement(turn, rule, start, agreementSpaceId)
}
