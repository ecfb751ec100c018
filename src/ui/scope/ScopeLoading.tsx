import type { ReactNode } from 'react'
import type { NotReady } from '@/data/live/loadState'
import { Box, type StyleProps } from '../layer'
import { QueryState } from '../states/QueryState'
import { ScopeSwitcher } from './ScopeSwitcher'
import type { SpaceView } from './useSpaceView'

/** Fills a screen whose data isn't there yet; the user can still leave for the other scope. */
export function ScopeLoading({
  view,
  state,
  compact = false,
  skeleton,
  gap = '$lg',
}: {
  view: SpaceView
  state: NotReady
  compact?: boolean
  /** Stands in for the screen while it loads, from the first moment on. */
  skeleton?: ReactNode
  gap?: StyleProps['gap']
}) {
  const placeholder = state.status === 'loading' ? skeleton : undefined
  return (
    <Box testID="scope-loading" flex={1} bg="$background">
      <Box p="$lg" gap={gap}>
        <ScopeSwitcher view={view} compact={compact} />
        {placeholder}
      </Box>
      {!placeholder && <QueryState state={state} />}
    </Box>
  )
}
