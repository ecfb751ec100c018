import type { ReactNode } from 'react'
import { A11Y_HIDDEN } from '../a11y/a11y'
import { Box } from '../layer'
import { ErrorText } from '../states/ErrorText'
import { AppText } from '../text/AppText'

/** A part of a form under its title, and what is wrong with it. */
export function FormBlock({
  title,
  error,
  errorID,
  children,
}: {
  title: string
  error?: string | undefined
  errorID?: string
  children: ReactNode
}) {
  return (
    <Box gap="$sm" role="group" aria-label={title}>
      <AppText size="$label" color="$textSecondary" {...A11Y_HIDDEN}>
        {title}
      </AppText>
      {children}
      {errorID && <ErrorText testID={errorID} text={error} />}
    </Box>
  )
}
