import type { ReactNode } from 'react'
import { AppText } from '@/ui'
import { Box } from '@/ui/layer'
import { ErrorText } from '@/ui/states/ErrorText'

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
    <Box gap="$sm">
      <AppText size="$label" color="$textSecondary">
        {title}
      </AppText>
      {children}
      {errorID && <ErrorText testID={errorID} text={error} />}
    </Box>
  )
}
