import type { AccountRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { openNewAccount } from '@/shell/navigation/accounts'
import { AppText } from '@/ui'
import { AccountList } from '@/ui/choices/AccountList'
import { Box } from '@/ui/layer'
import { switchScope } from '@/ui/scope/switchScope'
import { ErrorText } from '@/ui/states/ErrorText'

/** Chooses an account of one side of a contribution. */
export function AccountChoice({
  testID,
  label,
  scope,
  error,
  ...list
}: {
  testID: string
  label: string
  /** Whose accounts these are; a first one is made there. */
  scope: Scope
  accounts: readonly AccountRecord[]
  value: string | null
  onChange: (id: string) => void
  error: string | undefined
  testIDPrefix?: string
}) {
  const create = () => {
    // A new account belongs to the budget that is open.
    void switchScope(scope)
    openNewAccount()
  }
  return (
    <Box testID={testID} gap="$xs">
      <AppText size="$label" color="$textSecondary">
        {label}
      </AppText>
      <AccountList {...list} onCreate={create} />
      <ErrorText testID={`${testID}-error`} text={error} />
    </Box>
  )
}
