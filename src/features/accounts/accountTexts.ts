import { formatMoney } from '@/core'
import type { AccountArchivePlan } from '@/data/access/accountArchive'
import type {
  AccountDeletion,
  DeletionBlock,
  TransferCounterpart,
} from '@/data/access/accountDeletion'
import type { DateLocale, PlainMessageKey, Translate } from '@/i18n'

// What the user is told before an account is archived or deleted, and how accounts are counted.

type Words = { t: Translate; locale: DateLocale }

const BLOCKED: Readonly<
  Record<DeletionBlock, { active: PlainMessageKey; archived: PlainMessageKey }>
> = {
  'not-owner': {
    active: 'accounts.deleteBlockedNotOwner',
    archived: 'accounts.deleteBlockedNotOwnerArchived',
  },
  'shared-not-empty': {
    active: 'accounts.deleteBlockedShared',
    archived: 'accounts.deleteBlockedSharedArchived',
  },
  contributions: {
    active: 'accounts.deleteBlockedContribution',
    archived: 'accounts.deleteBlockedContributionArchived',
  },
}

/** Why an account can't be deleted; one that isn't archived yet could be. */
export const blockedText = (block: DeletionBlock, archived: boolean, t: Translate): string =>
  t(BLOCKED[block][archived ? 'archived' : 'active'])

const TOTALS = {
  space: {
    less: 'accounts.deleteSpaceTotalDecrease',
    more: 'accounts.deleteSpaceTotalIncrease',
    same: 'accounts.deleteSpaceTotalUnchanged',
  },
  personal: {
    less: 'accounts.deletePersonalTotalDecrease',
    more: 'accounts.deletePersonalTotalIncrease',
    same: 'accounts.deletePersonalTotalUnchanged',
  },
  only: {
    less: 'accounts.deleteTotalDecrease',
    more: 'accounts.deleteTotalIncrease',
    same: 'accounts.deleteTotalUnchanged',
  },
} as const

/** What a deletion changes. `hasSpace` tells whether the user has a total besides their own. */
export function deletionText(plan: AccountDeletion, hasSpace: boolean, words: Words): string {
  const { t } = words
  const { transactionIds, templateIds, transfers, pastPeriods } = plan
  const transferCount = transfers.reduce((sum, { count }) => sum + count, 0)
  return paragraphs([
    transactionIds.length > 0 && t('accounts.deleteWithTxBody'),
    ...amountLines(plan, hasSpace, words),
    transferCount > 0 && t('accounts.deleteTransfersNote', { count: transferCount }),
    ...transfers.map((transfer) => counterpartLine(transfer, words)),
    templateIds.length > 0 && t('accounts.deleteRecurringNote', { count: templateIds.length }),
    pastPeriods && t('accounts.deletePastPeriodsNote'),
    t('accounts.deleteIrreversible'),
  ])
}

function amountLines(
  { balance, totalChange, isShared }: AccountDeletion,
  hasSpace: boolean,
  { t, locale }: Words,
): string[] {
  if (!balance) return [t('accounts.deleteAmountUnknown')]
  const lines =
    balance.amount === 0
      ? []
      : [
          t('accounts.deleteRemainderNote', {
            amount: formatMoney(balance.amount, balance.currency, { locale }),
          }),
        ]
  if (!totalChange) return [...lines, t('accounts.deleteTotalUnknown')]

  const total = TOTALS[isShared ? 'space' : hasSpace ? 'personal' : 'only']
  const amount = formatMoney(Math.abs(totalChange.amount), totalChange.currency, { locale })
  if (totalChange.amount < 0) return [...lines, t(total.less, { amount })]
  if (totalChange.amount > 0) return [...lines, t(total.more, { amount })]
  return balance.amount === 0 ? [] : [...lines, t(total.same)]
}

function counterpartLine(
  { name, balanceChange }: TransferCounterpart,
  { t, locale }: Words,
): string {
  if (!balanceChange) return t('accounts.deleteTransferCounterpartUnknown', { name })
  const { amount, currency } = balanceChange
  const change = formatMoney(amount, currency, { locale, sign: 'always' })
  return t('accounts.deleteTransferCounterpart', { name, change })
}

/** The label of the button that deletes, which names what goes with the account. */
export function deleteButtonText(plan: AccountDeletion, t: Translate): string {
  const { transactionIds, templateIds } = plan
  if (transactionIds.length > 0) {
    return t('accounts.deleteWithTxButton', { count: transactionIds.length })
  }
  return templateIds.length > 0
    ? t('accounts.deleteWithRecurringButton', { count: templateIds.length })
    : t('accounts.delete')
}

export const archiveText = (
  { balanceNonZero, recurringCount }: AccountArchivePlan,
  t: Translate,
): string =>
  paragraphs([
    t('accounts.archiveHint'),
    balanceNonZero && t('accounts.archiveBalanceWarning'),
    recurringCount > 0 && t('accounts.archiveRecurringNote', { count: recurringCount }),
  ])

const paragraphs = (lines: readonly (string | false)[]): string =>
  lines.filter(Boolean).join('\n\n')

/** How many accounts the total is made of. */
export const accountsCountCaption = (active: number, archived: number, t: Translate): string =>
  archived > 0
    ? t('dashboard.accountsCountWithArchived', { count: active, archived })
    : t('dashboard.accountsCount', { count: active })

/** The name of the user's own total, which stands beside the shared one if there is one. */
export const balanceTileLabelKey = (hasSpace: boolean): PlainMessageKey =>
  hasSpace ? 'space.balancePersonal' : 'dashboard.totalBalance'
