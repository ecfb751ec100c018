import type { ComponentProps, ReactNode } from 'react'
import { Box } from '@/ui/layer'
import { DockSpacer, ScreenScroll } from '@/ui/page/scroll'
import { useWideWeb } from '@/ui/theme/useWideWeb'

/** Content with the buttons that it leads to: on a phone they stay in reach while it scrolls. */
export function ActionsBelow({
  actions,
  children,
  refreshControl,
}: Pick<ComponentProps<typeof ScreenScroll>, 'refreshControl'> & {
  actions: ReactNode
  children: ReactNode
}) {
  const pinned = !useWideWeb()
  const buttons = (
    <Box px="$lg" paddingBottom="$lg" gap="$sm">
      {actions}
    </Box>
  )
  return (
    <Box flex={1} bg="$background">
      <ScreenScroll flex={1} refreshControl={refreshControl}>
        <Box px="$lg" paddingBottom="$lg" gap="$lg">
          {children}
        </Box>
        {!pinned && buttons}
      </ScreenScroll>
      {pinned && buttons}
      <DockSpacer />
    </Box>
  )
}
