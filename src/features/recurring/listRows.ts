import type { spaceAccountsQuery } from '@/data/access/spaces'
import type { RecurringBlockReason } from '@/data/recurring/blocks'
import type {
  AccountRecord,
  CategoryRecord,
  RecurringTransactionRecord,
} from '@/data/schema/records'
import type { Translate } from '@/i18n'
import type { RecurringListRow } from './model'
import { type RecurringState, recurringState, recurringTexts } from './rowText'

/** An account of one of the user's spaces. */
export type SpaceAccount = Awaited<
  ReturnType<ReturnType<typeof spaceAccountsQuery>['execute']>
>[number]

/** What templates refer to; null where that could not be read. */
type TemplateSources = {
  categories: readonly CategoryRecord[] | null
  accounts: readonly AccountRecord[] | null
  spaceAccounts: readonly SpaceAccount[] | null
  blocked: ReadonlyMap<string, RecurringBlockReason>
}

/** All that the list says of a template. */
export type TemplateRow = RecurringListRow & {
  /** Empty when the title says it. */
  frequency: string
  /** The name of its account. */
  account: string | undefined
  icon: string | undefined
  state: RecurringState
  unavailable: boolean
}

export function templateRow(
  template: RecurringTransactionRecord,
  { categories, accounts, spaceAccounts, blocked }: TemplateSources,
  t: Translate,
): TemplateRow {
  const category = categories?.find(({ id }) => id === template.categoryId)
  const account = accounts?.find(({ id }) => id === template.accountId)
  const target = spaceAccounts?.find(({ id }) => id === template.targetAccountId)
  const unavailable = template.type === 'contribution' && spaceAccounts !== null && !target
  return {
    template,
    ...recurringTexts(template, { category: category?.name, space: target?.spaceName }, t),
    account: account?.name,
    accountCurrency: account?.currency,
    icon: category?.icon,
    state: unavailable
      ? { text: 'recurring.spaceUnavailable', warning: true }
      : recurringState(template, blocked),
    unavailable,
    joinedAt: target?.joinedAt ?? null,
    joinedDay: target?.joinedDay ?? null,
  }
}
