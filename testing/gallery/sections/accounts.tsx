/*
 * Shows the accounts feature's own components with fixed records: the balance card with and
 * without a space, and the list of archived accounts. Labels come from the feature's text helpers,
 * so they follow the gallery's language, while the account names are plain data.
 */
import { ArchivedAccounts } from '@/features/accounts/ArchivedAccounts'
import { accountsCountCaption, balanceTileLabelKey } from '@/features/accounts/accountTexts'
import { useTranslation } from '@/i18n'
import { AppText, Card, Money } from '@/ui'
import { accountRecord } from '../../data/records'
import type { Section } from '../Gallery'

const archived = [
  accountRecord({ id: 'trip', name: 'Holiday in the mountains, summer 2026', type: 'card' }),
  accountRecord({ id: 'cash', name: 'Old wallet', currency: 'RUB' }),
]

/**
 * The count caption gets 3 in both cases and a second count of 0 with a space or 2 without one,
 * which covers both of its forms.
 */
function Total({ hasSpace }: { hasSpace: boolean }) {
  const { t } = useTranslation()
  return (
    <Card>
      <AppText size="$caption">{t(balanceTileLabelKey(hasSpace))}</AppText>
      <Money amount={123_456_78} currency="EUR" size="$moneyL" />
      <AppText size="$caption">{accountsCountCaption(3, hasSpace ? 0 : 2, t)}</AppText>
    </Card>
  )
}

export const accounts: readonly Section[] = [
  {
    name: 'accounts',
    content: (
      <>
        <Total hasSpace />
        <Total hasSpace={false} />
        <Card>
          <ArchivedAccounts
            rows={archived.map((account) => ({ account, balance: 1_234_567_89 }))}
          />
        </Card>
      </>
    ),
  },
]
