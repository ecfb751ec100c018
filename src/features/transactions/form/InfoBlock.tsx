import type { ReactNode } from 'react'
import { FormRow, FormRowDivider } from '@/ui/fields/FormRow'

/** Something that the form tells or asks among its rows. */
export function InfoBlock({ testID, children }: { testID?: string; children: ReactNode }) {
  return (
    <>
      <FormRow testID={testID} gap="$sm">
        {children}
      </FormRow>
      <FormRowDivider />
    </>
  )
}
