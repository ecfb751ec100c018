import type { CivilDay } from '../calendar/days'
import { expandOccurrences, parseRRule, RRuleError } from '../calendar/rrule'
import { notBeforeJoined, postingStartDay, reminderStartDay } from '../calendar/startDays'
import { amountByRate, type RateString } from '../money/decimal'
import type { AmountMinor } from '../money/money'
import type { Obligation } from './budget'
import type { RecurringTemplateRow } from './rows'

/** The space that a contribution goes to, and since when the owner is its member. */
export type ContributionTarget = {
  spaceName: string
  joinedAt: Date | null
  joinedDay: CivilDay | null
}

export type PlannedInput<R extends RecurringTemplateRow = RecurringTemplateRow> = {
  templates: readonly R[]
  todayISO: CivilDay
  periodEnd: CivilDay
  periodCurrency: string
  rateOf: (from: string, to: string) => RateString | null
  /** The category that the owner's contributions are booked under. */
  contributionCategoryId: string | null
  /** By the id of the space account. */
  liveTargets: ReadonlyMap<string, ContributionTarget>
  live: {
    accountIds: ReadonlySet<string>
    categoryIds: ReadonlySet<string>
    membersBySpace: ReadonlyMap<string, ReadonlySet<string>>
  }
  reminderPendingSince: CivilDay
}

export type PlannedObligation = Obligation & { templateId: string }

/** One template's line on the reserve card. */
export type PlannedItem<R = RecurringTemplateRow> = {
  templateId: string
  template: R
  spaceName: string | null
  /** All occurrences together. */
  amountMain: AmountMinor
  count: number
  /** Occurrences before today that still await the user's confirmation. */
  pending: number
}

export type PlannedResult<R = RecurringTemplateRow> = {
  obligations: readonly PlannedObligation[]
  items: readonly PlannedItem<R>[]
  /** Templates left out because nothing converts them. */
  withoutRate: number
}

export const NO_PLANNED: PlannedResult<never> = { obligations: [], items: [], withoutRate: 0 }

/** The outflows that recurring templates still bring until the period ends. */
export function plannedObligations<R extends RecurringTemplateRow>(
  input: PlannedInput<R>,
): PlannedResult<R> {
  const obligations: PlannedObligation[] = []
  const items: PlannedItem<R>[] = []
  let withoutRate = 0

  for (const template of input.templates) {
    if (!isLive(template, input)) continue
    const target =
      template.targetAccountId === null
        ? undefined
        : input.liveTargets.get(template.targetAccountId)
    const days = occurrenceDays(template, target, input)
    if (days.length === 0) continue
    const amountMain = priceOf(template, input)
    if (amountMain === null) {
      withoutRate += 1
      continue
    }
    const categoryId =
      template.type === 'contribution' ? input.contributionCategoryId : template.categoryId
    for (const day of days) {
      obligations.push({ templateId: template.id, categoryId, day, amountMain })
    }
    items.push({
      templateId: template.id,
      template,
      spaceName: target?.spaceName ?? null,
      amountMain: amountMain * days.length,
      count: days.length,
      pending: template.autoPost ? 0 : days.filter((day) => day < input.todayISO).length,
    })
  }
  return { obligations, items, withoutRate }
}

function isLive(template: RecurringTemplateRow, input: PlannedInput): boolean {
  const { accountIds, categoryIds, membersBySpace } = input.live
  const { accountId, categoryId, spaceId, targetAccountId, userId } = template
  if (template.type === 'income') return false
  if (spaceId !== null && !membersBySpace.get(spaceId)?.has(userId)) return false
  if (!accountIds.has(accountId)) return false
  return template.type === 'contribution'
    ? targetAccountId !== null && input.liveTargets.has(targetAccountId)
    : categoryId === null || categoryIds.has(categoryId)
}

/** The days from the template's next due day, which may be past, to the end of the period. */
function occurrenceDays(
  template: RecurringTemplateRow,
  target: ContributionTarget | undefined,
  input: PlannedInput,
): CivilDay[] {
  try {
    const rule = parseRRule(template.rrule)
    const due = template.autoPost
      ? postingStartDay(rule, template, input.todayISO)
      : reminderStartDay(rule, template, input.reminderPendingSince)
    const start = target ? notBeforeJoined(rule, due, target.joinedAt, target.joinedDay) : due
    return expandOccurrences(rule, start, input.periodEnd)
  } catch (error) {
    // A rule that cannot be read or followed plans nothing; the recurring list shows its fault.
    if (error instanceof RRuleError) return []
    throw error
  }
}

/** One occurrence in the period's currency, or null when it can't be converted. */
function priceOf(template: RecurringTemplateRow, input: PlannedInput): AmountMinor | null {
  const from = template.currency.toUpperCase()
  const to = input.periodCurrency.toUpperCase()
  if (from === to) return template.amount
  const rate = input.rateOf(from, to)
  if (rate === null || template.amount <= 0) return null
  try {
    return amountByRate(template.amount, from, to, rate)
  } catch {
    return null
  }
}
