import type { ReactNode } from 'react'
import { A11Y_HIDDEN } from '../a11y/a11y'
import { Box } from '../layer'
import { AppText } from '../text/AppText'
import { FieldError } from './FieldError'

/** Gives a choice the label and the error line of a text field. */
export function FieldGroup({
  label,
  error,
  testID,
  children,
}: {
  label: string
  error?: string | undefined
  testID?: string
  children: ReactNode
}) {
  return (
    <Box testID={testID} role="group" aria-label={label}>
      <AppText size="$label" color="$textSecondary" marginBottom="$xs" {...A11Y_HIDDEN}>
        {label}
      </AppText>
      {children}
      <FieldError testID={testID && `${testID}-error`} text={error} />
    </Box>
  )
}
