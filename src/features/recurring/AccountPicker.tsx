import type { AccountRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { openNewAccount } from '@/shell/navigation/accounts'
import { Button } from '@/ui'
import { ChoiceChips } from './ChoiceChips'

/** The accounts to choose from, each with its currency, or the way to the first one. */
export function AccountPicker({
  name,
  accounts,
  value,
  onChange,
}: {
  name: string
  accounts: readonly AccountRecord[]
  value: string | null
  onChange: (account: AccountRecord) => void
}) {
  const { t } = useTranslation()
  if (accounts.length === 0) {
    return (
      <Button testID="account-create-first" variant="tonal" onPress={openNewAccount}>
        {t('accounts.createFirst')}
      </Button>
    )
  }
  return (
    <ChoiceChips
      name={name}
      items={accounts.map(({ id, name, currency }) => ({
        value: id,
        label: `${name} ${currency}`,
        testID: `account-pick-${id}`,
      }))}
      value={value}
      onChange={(id) => {
        const chosen = accounts.find((account) => account.id === id)
        if (chosen) onChange(chosen)
      }}
    />
  )
}
