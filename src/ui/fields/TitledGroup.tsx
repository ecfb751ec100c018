import type { ReactNode, Ref } from 'react'
import { Platform, type View } from 'react-native'
import { A11Y_HIDDEN } from '../a11y/a11y'
import { Box, type TxtProps } from '../layer'
import { AppText } from '../text/AppText'

/** Phones know no named groups: there, the title is read where it stands. */
const NAMES_GROUPS = Platform.OS === 'web'

/** Controls under the title that they share. */
export function TitledGroup({
  ref,
  title,
  size = '$body',
  children,
}: {
  ref?: Ref<View>
  title: string
  size?: TxtProps['size']
  children: ReactNode
}) {
  return (
    <Box ref={ref} gap="$sm" {...(NAMES_GROUPS && { role: 'group', 'aria-label': title })}>
      <AppText size={size} color="$textSecondary" {...(NAMES_GROUPS && A11Y_HIDDEN)}>
        {title}
      </AppText>
      {children}
    </Box>
  )
}
