import type { AccountRecord } from '@/data/schema/records'
import { useTranslation } from '@/i18n'
import { Button } from '../controls/Button'
import { RadioList } from '../controls/RadioList'

/** The accounts to choose from, or the way to a first one. */
export function AccountList({
  accounts,
  value,
  onChange,
  onCreate,
  testIDPrefix = 'select-',
}: {
  accounts: readonly AccountRecord[]
  value: string | null | undefined
  onChange: (id: string) => void
  onCreate: () => unknown
  testIDPrefix?: string
}) {
  const { t } = useTranslation()
  if (accounts.length === 0) {
    return (
      <Button testID={`${testIDPrefix}create`} variant="tonal" onPress={onCreate}>
        {t('accounts.createFirst')}
      </Button>
    )
  }
  return (
    <RadioList
      items={accounts.map(({ id, name, currency }) => ({
        value: id,
        title: name,
        subtitle: currency,
        testID: testIDPrefix + id,
      }))}
      value={value}
      onChange={onChange}
    />
  )
}
