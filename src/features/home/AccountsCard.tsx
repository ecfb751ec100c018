import type { DashboardFigures } from '@/data/money/balances'
import { useTranslation } from '@/i18n'
import { openAccount, openNewAccount } from '@/shell/navigation/accounts'
import { AppText, Button, Card, ListRow, Money, SectionHeader } from '@/ui'
import { Box } from '@/ui/layer'
import { ArchivedAccounts } from '../accounts/ArchivedAccounts'

/** The accounts of the open budget with what they hold. */
export function AccountsCard({
  accounts,
  archived,
}: Pick<DashboardFigures, 'accounts' | 'archived'>) {
  const { t } = useTranslation()
  const isEmpty = accounts.length + archived.length === 0
  const add = { label: t('accounts.add'), testID: 'accounts-add', onPress: openNewAccount }
  return (
    <Card gap="$sm">
      <SectionHeader title={t('dashboard.accounts')} action={isEmpty ? undefined : add} />
      {isEmpty && (
        <>
          <AppText color="$textSecondary">{t('dashboard.noAccounts')}</AppText>
          <Button onPress={openNewAccount}>{t('accounts.createFirst')}</Button>
        </>
      )}
      <Box>
        {accounts.map(({ account: { id, name, type, currency }, balance }) => (
          <ListRow
            key={id}
            testID={`account-${id}`}
            title={name}
            subtitle={t(`accounts.type.${type}`)}
            right={<Money amount={balance} currency={currency} />}
            onPress={() => openAccount(id)}
          />
        ))}
      </Box>
      <ArchivedAccounts rows={archived} />
    </Card>
  )
}
