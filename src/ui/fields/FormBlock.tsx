import type { ReactNode } from 'react'
import { useInSight } from '../layer'
import { ErrorText } from '../states/ErrorText'
import { TitledGroup } from './TitledGroup'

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
    <TitledGroup ref={useInSight(error)} title={title} size="$label">
      {children}
      {errorID && <ErrorText testID={errorID} text={error} />}
    </TitledGroup>
  )
}
