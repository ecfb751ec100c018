import type { AccountRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { openNewAccount } from '@/shell/navigation/accounts'
import { AccountList } from '@/ui/choices/AccountList'
import { FormBlock } from '@/ui/fields/FormBlock'
import { Box } from '@/ui/layer'
import { switchScope } from '@/ui/scope/switchScope'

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
    <Box testID={testID}>
      <FormBlock title={label} error={error} errorID={`${testID}-error`}>
        <AccountList {...list} onCreate={create} />
      </FormBlock>
    </Box>
  )
}
