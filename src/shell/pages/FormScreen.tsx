import type { ReactNode } from 'react'
import type { Scope } from '@/data/scope/scope'
import { Box } from '@/ui/layer'
import { PageTitle } from '@/ui/page/headers'
import { ScopeLabel } from '@/ui/scope/ScopeLabel'
import { useDiscardGuard } from '../leaving/useDiscardGuard'
import { useCloseScreen } from '../navigation/useCloseScreen'
import { OverlayScreen } from './OverlayScreen'

/** A screen with one form, which belongs to the active scope unless it names another. */
export function FormScreen({
  title,
  scope,
  children,
}: {
  title: string
  scope?: Scope | undefined
  children: ReactNode
}) {
  return (
    <OverlayScreen>
      <Box gap="$xs">
        <PageTitle>{title}</PageTitle>
        <ScopeLabel scope={scope} />
      </Box>
      {children}
    </OverlayScreen>
  )
}

/** The ways out of a form: `cancel` asks before changes get lost, `close` follows a save. */
export function useFormExit(changed: boolean) {
  const { allowLeave, stays } = useDiscardGuard(changed)
  const cancel = useCloseScreen()
  return {
    cancel,
    stays,
    close() {
      allowLeave()
      cancel()
    },
  }
}
